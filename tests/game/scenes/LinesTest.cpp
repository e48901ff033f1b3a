/*
 * Checks in each supported language that a line addressing the player still reads well when no
 * name was entered, and that an entered name replaces the placeholder.
 */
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
        // A line that is only the name would end up empty, so it turns into "You." instead.
        EXPECT_EQ(ActionsUtils::SetRealNames(player, L::t("$username$.")), L::t("You."));
        for (const char* line : {"$username$. You decide.", "$username$. One star more!",
                 "$username$. Hello again!", "$username$. Two passengers. A record."}) {
            const std::string said = ActionsUtils::SetRealNames(player, L::t(line));
            EXPECT_EQ(said.find('$'), std::string::npos) << said;
            // The sign after the name must go with it: "$username$. You decide." may not begin
            // with ". ".
            for (const char* sign : {",", "、", ".", "。", " "}) EXPECT_FALSE(said.starts_with(sign)) << said;
        }
        player.PlayerName = "Mia";
        EXPECT_TRUE(ActionsUtils::SetRealNames(player, L::t("$username$.")).starts_with("Mia"));
    }
}

}  // namespace
