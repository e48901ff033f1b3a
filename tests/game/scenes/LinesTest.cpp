#include "game/GameStage.h"

#include "OwnFolders.h"
#include "content/AssetManager.h"
#include "names/ActionsUtils.h"
#include "text/Text.h"
#include "ui/LocalizationManager.h"
#include "ui/Text.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

// A place on the screen for texts that code takes from a table. The content build can't check whether they
// fit.
struct Place {
    const char* table;
    std::size_t column;
    const char *ui, *text;
};
constexpr Place places[] = {
    {"language/story-1.tsv", 0, "Quest/CanvasDialog01", "bg_text/Text"},
    {"language/story-2.tsv", 0, "Quest/CanvasDialog01", "bg_text/Text"},
    {"language/story-3.tsv", 0, "Quest/CanvasDialog01", "bg_text/Text"},
    {"language/island.tsv", 0, "Quest/CanvasBuble", "ParentHolder/BubleStage/Text"},
    {"quests.tsv", 1, "Quest/questStripes/QuestHolder01", "TextMission"},
    {"quests.tsv", 1, "Quest/questStripes/QuestHolder02", "TextMission"},
    {"quests.tsv", 1, "Quest/questStripes/QuestHolder04", "TextMission"},
    {"quests.tsv", 1, "Quest/NewTask", "NewTask01/TextHolder/TextMission"},
    {"inventory.tsv", 1, "Quest/questStripes/InventoryInfo", "BubleStage/TextHeader"},
    {"inventory.tsv", 2, "Quest/questStripes/InventoryInfo", "BubleStage/Text"},
};

TEST(LinesTest, HaveRoomInEveryLanguageWithTheLongestNames) {
    GameStage stage;
    Whiteboard& player = stage.game().whiteboard;
    player.PlayerName = player.SealName = player.FlowerName = "WWWWWWWWWWWW";
    LocalizationManager& languages = *LocalizationManager::instance;
    for (const auto& [table, column, ui, place] : places) {
        const SceneObject* made = stage.game().assetManager.instantiate(fmt::format("Assets/Bundles/{}", ui));
        auto* text = made->find<Text>(place);
        ASSERT_TRUE(text) << ui;
        const std::vector<std::string> rows = splitLines(readTextFile(contentFolder() / table).value());
        for (const int language : languages.SupportedLanguages()) {
            languages.SetCurrentLanguage(language);
            for (const std::string& row : rows) {
                const std::vector<std::string> cells = split(row, '\t');
                if (column < cells.size())
                    text->setText(ActionsUtils::SetRealNames(player, L::t(cells[column])));
                EXPECT_TRUE(text->fits()) << ui << ", language " << language << ": " << text->text();
            }
        }
    }
}

TEST(LinesTest, WhoHasNoNameIsCalledByNone) {
    GameStage stage;
    Whiteboard& player = stage.game().whiteboard;
    LocalizationManager& languages = *LocalizationManager::instance;
    for (const int language : languages.SupportedLanguages()) {
        languages.SetCurrentLanguage(language);
        player.PlayerName = "";
        EXPECT_EQ(ActionsUtils::SetRealNames(player, L::t("$username$.")), L::t("You."));
        EXPECT_EQ(
            ActionsUtils::SetRealNames(player, L::t("$username$. You decide.")).find('$'), std::string::npos);
        player.PlayerName = "Mia";
        EXPECT_TRUE(ActionsUtils::SetRealNames(player, L::t("$username$.")).starts_with("Mia"));
    }
}

}  // namespace
