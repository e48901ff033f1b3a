#include "islands/IslandFaults.h"

#include "common/PackRules.h"
#include "content_build/Folder.h"

#include "AssetStore.h"
#include "GameComponents.h"
#include "meta/IslandTunes.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace testing;

TEST(Islands, WhatKeepsPlayersFromThemIsNamed) {
    const std::string titles = "id\ttitle\tafter\titem\tstars\tcamera\tafar\n";
    const ContentFolder right{{"islands/3.json", R"({"sea": {"around": [[0, 0, 9]], "groups": [[]]},
            "areas": [{"name": "Salt", "region": 9, "more": [{"extends": "regions/_Water"}]}]})"},
        {"quests.tsv", titles + "910010\tSalt\t\tHut\t1\n"}, {"packs.json", R"({"packs": {
            "island_3_decorations.uab": ["Assets/Bundles/regions/active/Region9Active", "*/decorations/3/*"],
            "island_3_metagameitems.uab": ["*/metagameitems/3/*"],
            "island_3_metagameitems_ea.uab": ["*/metagameitems_ea/3/*"]}})"}};
    const ContentFolder wrong{{"islands/4.json", R"({"areas": [{"name": "Far", "region": 13}]})"},
        {"islands/6.json", "{}"}, {"quests.tsv", titles + "1210010\tFar out\t\tHut\t1\n"},
        {"packs.json", "{}"}};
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
        for (const std::string_view tune : {islandTunes[2].before, islandTunes[2].after})
            writer.add(fmt::format("sounds/{}", tune), "sound", "");
        for (const std::string& shown :
            {std::string(preview), std::string(picture), picture + std::string("Outdoors")})
            add("Quest/questPreviews/" + shown, "template", "{}");
        const ComponentTypes types = gameComponents();
        AssetStore store(types);
        const auto content = store.open(writer.finish(), "content");
        return islandFaults(*content, store, readPackRules(folder.content()), folder.content());
    };
    const std::string nine = R"(["","","","","","","","","Salt"])";
    EXPECT_THAT(faults(right, "badgeArea09", "Island3", nine, R"({"questArea": {"9": {"1": {}}}})", "Area9"),
        IsEmpty());
    EXPECT_THAT(faults(wrong, "badgeArea11", "Island3", "[]", "{}", "Area11"),
        ElementsAre("islands/4.json: the region of Far is 12 to 12, not 13",
            "packs.json: island_4_decorations.uab has to hold Assets/Bundles/regions/decorations/4/*",
            "packs.json: island_4_metagameitems.uab has to hold Assets/Bundles/metagameitems/4/*",
            "packs.json: island_4_metagameitems_ea.uab has to hold Assets/Bundles/metagameitems_ea/4/*",
            "islands/4.json: it lies in no water: one of its areas needs a 'regions/_Water' among its 'more'",
            AllOf(StartsWith("islands/4.json: it"), HasSubstr("tune")),
            "islands/6.json: the game has islands 1 to 5",
            "Balance - Items List and Cost.tsv lacks 'Quest Area 12 Day 1'",
            "popup/MapPopup.json lacks badgeArea12", "popup/CanvasAreaCompleted.json lacks Island4",
            "AreaNames.json lacks area 12", "content/templates lacks Quest/questPreviews/Area12",
            "content/templates lacks Quest/questPreviews/Island4",
            "content/templates lacks Quest/questPreviews/Island4Outdoors"));
}

TEST(PackRules, NameWhatNeverCounts) {
    const ContentFolder folder{{"packs.json", R"({"packs": {"island_1.uab": ["island/*", "*/regions/*"],
        "island_4.uab": ["island4/*", "far/regions/*"]}})"}};
    EXPECT_THAT(readPackRules(folder.content()).faults(),
        ElementsAre("packs.json: 'far/regions/*' in the row 'island_4.uab' never counts. The first row that "
                    "fits does, "
                    "and 'island_1.uab' stands above it"));
}
