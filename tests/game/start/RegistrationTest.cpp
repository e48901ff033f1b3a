// The counts that the game keeps of a player from the first start on.

#include "GameStage.h"

#include "player/MonotonicTimer.h"
#include "player/ids/DeviceIds.h"
#include "player/ids/LevelIds.h"
#include "start/Registration.h"

namespace {

TEST(RegistrationTest, CountsRunsAndLevelsAndNotesTheFirstDay) {
    GameStage first;
    const int now = first.game().clock.getTotalSecondsNow();
    EXPECT_TRUE(first.game().feature<Registration>()->isNew());
    EXPECT_NEAR(first.valueOf(REG), now, 60);
    for (int attempt : {1, 2}) {
        first.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
        EXPECT_EQ(first.valueOf(GAME_ATTEMPT), attempt);
    }
    first.game().BackFromLevelToMeta();
    const int registered = first.valueOf(REG);
    first.game().ReloadGame();
    first.driver.waitFor("the game again", [&] { return first.shown("CanvasSplashScreen(Clone)"); });
    EXPECT_EQ(first.valueOf(SESSION), 1) << "it is the same run";

    GameStage second({.player = first.engine.writable});
    EXPECT_EQ(second.valueOf(SESSION), 2);
    EXPECT_EQ(second.valueOf(REG), registered);
    EXPECT_FALSE(second.game().feature<Registration>()->isNew());
}

}  // namespace
