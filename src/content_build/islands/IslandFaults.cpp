#include "islands/IslandFaults.h"

#include "QuestIds.h"
#include "QuestTable.h"
#include "common/PackRules.h"
#include "islands/IslandRows.h"

#include "AssetStore.h"
#include "content/Islands.h"
#include "meta/IslandTunes.h"
#include "scene/Template.h"
#include "text/Text.h"

#include <algorithm>

namespace {

std::string seaFault(const IslandFile& file) {
    const auto isWater = [](const Json& more) { return more.value("extends", "") == "regions/_Water"; };
    if (std::ranges::none_of(
            file.areas, [&](const Area& area) { return std::ranges::any_of(area.more, isWater); }))
        return "it lies in no water: one of its areas needs a 'regions/_Water' among its 'more'";
    if (file.sea.around.empty() || file.sea.groups.empty())
        return "its 'sea' has to say what lies there: it needs 'around' and 'groups'";
    return {};
}

// While the player is on an island, only its own packs are open, and those that are common to all.
std::string tuneFault(const Pack& content, const PackRules& rules, int island) {
    if (static_cast<std::size_t>(island) > std::size(islandTunes))
        return "it has no tune: src/game/meta/IslandTunes.h needs a row for it";
    const IslandTunes& tunes = islandTunes[island - 1];
    for (const std::string_view tune : {tunes.before, tunes.after}) {
        const std::string key = fmt::format("sounds/{}", tune), pack = rules.packOf(key, "");
        if (!content.has(key)) return fmt::format("its tune '{}' isn't in content/sounds", tune);
        if (pack.starts_with("island_") && !pack.starts_with(fmt::format("island_{}_", island)))
            return fmt::format(
                "its tune '{}' lies in {}, which isn't open there: packs.json says so", tune, pack);
    }
    return {};
}

}  // namespace

std::vector<std::string> islandFaults(
    Pack& content, AssetStore& store, const PackRules& rules, const Path& folder) {
    const std::string mapKey = "Assets/Bundles/popup/MapPopup";
    if (!content.has(mapKey)) return {};  // content without islands
    std::vector<std::string> faults;
    for (const auto& [name, file] : readIslands(folder)) {
        const int island = numberFrom<int>(name).value_or(0);
        if (island < 1 || island > islandCount) {
            faults.push_back(fmt::format("islands/{}.json: the game has islands 1 to {}", name, islandCount));
            continue;
        }
        const std::array<std::string, 3> packs = islandBundles(island);
        const auto isIn = [&](const std::string& pack, const std::string& key) {
            if (rules.packOf(key, "") != pack)
                faults.push_back(fmt::format("packs.json: {} has to hold {}", pack, key));
        };
        const RegionRange regions = REGIONS_BY_ISLANDS[island - 1];
        for (const Area& area : file.areas)
            if (area.region < regions.first || area.region > regions.last)
                faults.push_back(fmt::format("islands/{}.json: the region of {} is {} to {}, not {}", name,
                    area.name, regions.first, regions.last, area.region));
            else
                isIn(packs[0], regionTemplate(area.region));
        isIn(packs[0], fmt::format("Assets/Bundles/regions/decorations/{}/*", name));
        isIn(packs[1], fmt::format("Assets/Bundles/metagameitems/{}/*", name));
        isIn(packs[2], fmt::format("Assets/Bundles/metagameitems_ea/{}/*", name));
        for (const std::string& fault : {seaFault(file), tuneFault(content, rules, island)})
            if (!fault.empty()) faults.push_back(fmt::format("islands/{}.json: {}", name, fault));
    }

    const auto need = [&](bool isThere, std::string_view where, const std::string& what) {
        if (!isThere) faults.push_back(fmt::format("{} lacks {}", where, what));
    };
    const Asset<Template> map = store.load<Template>(mapKey),
                          opens = store.load<Template>("Assets/Bundles/popup/CanvasAreaCompleted");
    const auto read = [&](const std::string& name) {
        const std::shared_ptr<const std::string> text = content.text("Assets/Bundles/" + name);
        return text ? parseJson(*text, name) : Json();
    };
    const Json names = read("AreaNames.json"), rewards = read("DayRewardData.json");
    const QuestTable quests(folder);
    for (const QuestRow& quest : quests.rows()) {
        const int area = QuestIDToArea(quest.id), chapter = QuestIDToChapter(quest.id);
        if (chapter == 0 || !quest.after.empty()) continue;  // opens no chapter
        need(rewards.contains(Json::json_pointer(fmt::format("/questArea/{}/{}", area, chapter))),
            "Balance - Items List and Cost.tsv", fmt::format("'Quest Area {} Day {}'", area, chapter));
        if (chapter > 1) continue;
        const int island = QuestIDToIsland(quest.id);
        const std::string badge = fmt::format("badgeArea{:02}", area),
                          picture = fmt::format("Island{}", island);
        need(map && map->root().findBelow(badge), "popup/MapPopup.json", badge);
        need(island == 1 || (opens && opens->root().findBelow(picture)), "popup/CanvasAreaCompleted.json",
            picture);
        need(names.size() >= static_cast<std::size_t>(area), "AreaNames.json", fmt::format("area {}", area));
        // A quest's card shows its area, or, from another island, the island itself on its sea.
        for (const std::string& shown : {fmt::format("Area{}", area), picture, picture + "Outdoors"}) {
            const std::string preview = "Quest/questPreviews/" + shown;
            need(content.has("Assets/Bundles/" + preview), "content/templates", preview);
        }
    }
    return faults;
}
