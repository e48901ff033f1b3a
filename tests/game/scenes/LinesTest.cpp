#include "GameStage.h"

#include "names/ActionsUtils.h"
#include "widgets/LocalizationManager.h"

#include <gtest/gtest.h>

namespace {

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
