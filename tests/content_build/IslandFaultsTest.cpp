#include "IslandFaults.h"

#include "Folder.h"
#include "PackRules.h"

#include "AssetStore.h"
#include "GameComponents.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace testing;

TEST(Islands, WhatKeepsPlayersFromThemIsNamed) {
    const char* const quests = "Id\tTitle\tAfter\tItem\tStars\tCamera\tAfar\n1210010\tFar out\t\tHut\t1\n";
    const ContentFolder right{{"islands/4.json", R"({"areas": [{"name": "Far", "region": 12}]})"},
        {"quests.tsv", quests}, {"packs.json", R"({"packs": {
            "island_4_decorations.uab": ["Assets/Bundles/regions/active/Region12Active", "*/decorations/4/*"],
            "island_4_metagameitems.uab": ["*/metagameitems/4/*"],
            "island_4_metagameitems_ea.uab": ["*/metagameitems_ea/4/*"]}})"}};
    const ContentFolder wrong{{"islands/4.json", R"({"areas": [{"name": "Far", "region": 13}]})"},
        {"islands/6.json", "{}"}, {"quests.tsv", quests}, {"packs.json", "{}"}};
    const auto faults = [](const ContentFolder& folder, const char* badge, const char* picture,
                            const std::string& names, const char* rewards, const char* preview) {
        PackWriter writer;
        const auto add = [&](const std::string& name, const char* type, std::string_view text) {
            writer.add("Assets/Bundles/" + name, type, text);
        };
        add("popup/MapPopup", "template", fmt::format(R"({{"children": [{{"name": "{}"}}]}})", badge));
        add("popup/CanvasAreaCompleted", "template",
            fmt::format(R"({{"children": [{{"name": "{}"}}]}})", picture));
        add("AreaNames.json", "text", names);
        add("DayRewardData.json", "text", rewards);
        for (const char* const shown : {preview, picture})
            add(std::string("Quest/questPreviews/") + shown, "template", "{}");
        const ComponentTypes types = gameComponents();
        AssetStore store(types);
        const auto content = store.open(writer.finish(), "content");
        return islandFaults(*content, store, readPackRules(folder.content()), folder.content());
    };
    const std::string twelve = R"(["","","","","","","","","","","","Far"])";
    EXPECT_THAT(
        faults(right, "badgeArea12", "Island4", twelve, R"({"questArea": {"12": {"1": {}}}})", "Area12"),
        IsEmpty());
    EXPECT_THAT(faults(wrong, "badgeArea11", "Island3", "[]", "{}", "Area11"),
        ElementsAre("islands/4.json: the region of Far is 12 to 12, not 13",
            "packs.json: island_4_decorations.uab has to hold Assets/Bundles/regions/decorations/4/*",
            "packs.json: island_4_metagameitems.uab has to hold Assets/Bundles/metagameitems/4/*",
            "packs.json: island_4_metagameitems_ea.uab has to hold Assets/Bundles/metagameitems_ea/4/*",
            "islands/6.json: the game has islands 1 to 5",
            "Balance - Items List and Cost.tsv lacks 'Quest Area 12 Day 1'",
            "popup/MapPopup.json lacks badgeArea12", "popup/CanvasAreaCompleted.json lacks Island4",
            "AreaNames.json lacks area 12", "content/templates lacks Quest/questPreviews/Area12",
            "content/templates lacks Quest/questPreviews/Island4"));
}
