#pragma once

#include "common/PackRules.h"
#include "design/LevelPicture.h"
#include "packs/Pack.h"

#include <map>
#include <set>

class Languages;

// Turns everything authored in content/ into what the program ships: packs, zips and built-in texts.
class ContentBuild {
public:
    ContentBuild(Path content, Path output);

    // Throws DataError, which names the file and the reason. After an error, the earlier build is
    // still complete.
    void run();

private:
    struct Entry {
        std::string type;
        Bytes content;
        // The packed content. Pages and their sprites are made in packed form, so their entries have
        // no `content`.
        std::shared_ptr<const PackedEntry> packed = {};
        std::string with = {};  // the entry whose pack this entry has to be in, such as a sprite's page
    };
    [[nodiscard]] std::set<std::string> namesInUse() const;
    [[nodiscard]] std::map<std::string, PackRules::Shown> shownOnIslands() const;
    void addPictures();
    void addTravelling(const std::map<std::string, struct Drawing>& drawings);
    void removeWhatIsNoLongerMade() const;
    void addTemplates();
    void addStory(const Languages& languages);
    void addSkins(const std::vector<struct SkinRow>& skins);
    void addFolder(
        const Path& folder, std::string_view ending, std::string_view type, std::string_view before);
    void addBalance();
    void addSounds();
    void addFonts();
    void addResources();
    void packEntries();
    void addPacks(std::map<std::string, Bytes> packs);
    void addNumbered(const Path& onServer, Bytes pack, std::string_view before = {});
    [[nodiscard]] Bytes balancePack(const Languages& languages) const;
    std::map<std::string, Bytes> zipMembers(const std::string& folder);
    [[nodiscard]] std::map<std::string, Bytes> packs() const;
    [[nodiscard]] std::vector<std::string> missingOnIslands() const;
    void check(const Languages& languages) const;

    Path m_content, m_output, m_cache;
    PackRules m_rules;
    std::map<std::string, Entry> m_entries;         // all entries, by key
    std::vector<std::string> m_balance;             // keys of the entries that older programs fetch, too
    std::map<std::string, std::string> m_previews;  // further keys of drawings, each with the drawing's name
    // The packs in zips also get copies of entries from other packs: see Travelling.cpp. These are the
    // copies, by pack and key.
    std::map<std::string, std::map<std::string, std::shared_ptr<const PackedEntry>>> m_travelling;
    std::map<Path, Bytes> m_files;  // files by their paths below the output folder
    // Files made for zips, by their folder.
    std::map<std::string, std::map<std::string, Bytes>> m_madeForZips;
    std::vector<PowerUp> m_powerUps = usualPowerUps();  // what makes them in all levels
};
