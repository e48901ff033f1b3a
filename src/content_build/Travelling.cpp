// Programs of all versions read the packs in zips. Templates in these packs may show pictures that an older
// program doesn't have, and a template can't be made if anything is missing. So each of these packs also
// contains everything that its templates name. The game uses that only if its own packs don't have it.

#include "ContentBuild.h"

#include "common/Sources.h"
#include "pictures/Pages.h"

void ContentBuild::addTravelling(const std::map<std::string, Drawing>& drawings) {
    for (const std::string& pack : m_rules.allPacks()) {
        if (!m_rules.isInZip(pack)) continue;
        std::vector<std::string> open;
        for (const auto& [key, entry] : m_entries)
            if (m_rules.packOf(key, entry.with) == pack) open.push_back(key);
        std::set<std::string> seen(open.begin(), open.end());
        Atlas pictures;
        while (!open.empty()) {
            const std::string key = std::move(open.back());
            open.pop_back();
            const auto entry = m_entries.find(key);
            if (entry == m_entries.end()) continue;
            if (entry->second.type == "sprite") {
                if (const auto drawing = drawings.find(key); drawing != drawings.end())
                    pictures.members.insert(*drawing);
                continue;
            }
            if (m_rules.packOf(key, entry->second.with) != pack)
                m_travelling[pack][key] = std::make_shared<PackedEntry>(
                    PackWriter::entry(entry->second.type, entry->second.content));
            for (const std::string& name : namesIn(entry->second.content))
                if (seen.insert(name).second) open.push_back(name);
        }
        if (pictures.members.empty()) continue;
        for (const std::shared_ptr<Pack>& page : buildPages({{Path(pack).stem(), pictures}}, m_cache))
            for (const std::string_view key : page->keys())
                m_travelling[pack][std::string(key)] = std::make_shared<PackedEntry>(page->packed(key));
    }
}
