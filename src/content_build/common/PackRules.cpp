#include "common/PackRules.h"

#include "common/Sources.h"

#include <algorithm>

namespace {

constexpr const char* common = "common.uab";

std::string rowFor(std::string_view name, const FileMap<std::string, PackRules::Patterns>& rows) {
    for (const auto& [row, patterns] : rows)
        if (fitsAny(name, patterns)) return row;
    return {};
}

void findHidden(const FileMap<std::string, PackRules::Patterns>& rows, std::vector<std::string>& faults) {
    for (auto row = rows.begin(); row != rows.end(); ++row)
        for (const std::string& pattern : row->second) {
            // As a name, its own '*' can only be one that the pattern above has, too.
            const auto above = std::find_if(
                rows.begin(), row, [&](const auto& each) { return fitsAny(pattern, each.second); });
            if (above != row)
                faults.push_back(
                    fmt::format("packs.json: '{}' in the row '{}' never counts. The first row that "
                                "fits does, and '{}' stands above it",
                        pattern, row->first, above->first));
        }
}

}  // namespace

bool fitsAny(std::string_view name, const PackRules::Patterns& patterns) {
    return std::ranges::any_of(patterns, [name](const std::string& each) { return fitsPattern(name, each); });
}

PackRules readPackRules(const Path& content) {
    return recordFrom<PackRules>(readJsonFile(content / "packs.json"), "packs.json", {.knownOnly = true});
}

std::vector<std::string> PackRules::faults() const {
    std::vector<std::string> faults;
    for (const auto* rows : {&atlases, &byTime, &packs}) findHidden(*rows, faults);
    return faults;
}

std::string PackRules::timeOf(std::string_view templateKey) const { return rowFor(templateKey, byTime); }

std::string PackRules::atlasOf(const std::string& picture, bool repeats, const Shown& shown) const {
    std::string atlas = repeats ? "alone" : rowFor(picture, atlases);
    if (atlas == "alone") return "/" + picture;
    if (atlas.empty()) return picture.substr(0, picture.find('/'));
    if (std::ranges::find(byRegion, atlas) == byRegion.end()) return atlas;
    if (!shown.region.empty()) atlas += "-" + Path(shown.region).filename().string();
    return atlas + shown.time;
}

bool PackRules::isAlwaysSeen(std::string_view atlas) const {
    const auto begins = [atlas](const std::string& each) {
        return atlas == each || atlas.starts_with(each + "-");
    };
    return atlas.find('~') == atlas.npos && std::ranges::any_of(byRegion, begins);
}

std::string PackRules::packOf(std::string_view key, std::string_view beside) const {
    for (const std::string_view name : {key, beside})
        if (std::string pack = rowFor(name, packs); !pack.empty()) return pack;
    return common;
}

std::set<std::string> PackRules::allPacks() const {
    std::set<std::string> all{common};
    for (const auto& [pack, patterns] : packs) all.insert(pack);
    return all;
}

bool PackRules::isInZip(const std::string& pack) const {
    return std::ranges::any_of(zips, [&pack](const auto& zip) {
        return std::ranges::find(zip.second.packs, pack) != zip.second.packs.end();
    });
}
