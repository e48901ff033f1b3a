// The club chest, played by several games that meet at one server.

#include "club_events/ClubEvents.h"
#include "events/GameEventsManager.h"
#include "game/club_pages/ClubPlayer.h"
#include "player/MonotonicTimer.h"
#include "support/departments/Calendar.h"

namespace {

using enum WhiteboardPredefinedId;
using State = ListedEvent::EventUIState;

constexpr std::int64_t hour = 3600;

class ClubEventsTest : public testing::Test {
protected:
    std::unique_ptr<ClubPlayer> come(const std::string& name) {
        auto player = std::make_unique<ClubPlayer>(name, server.url());
        player->stage.set(CLUB_EVENT_ANNOUNCEMENT, 1);
        if (club == 0) {
            player->clubs().CreateClub({.icon = "RedCrab", .name = "Lemon Sailors"});
            player->until([&] { return player->clubs().isInClub(); });
            club = player->clubs().MyState()->clubId;
        } else {
            player->clubs().JoinClub(club);
            player->until([&] { return player->clubs().isInClub(); });
        }
        return player;
    }
    // The program ends at this moment, and is started again, with the server or without it.
    static std::unique_ptr<ClubPlayer> comeAgain(std::unique_ptr<ClubPlayer> player, const std::string& url) {
        const TemporaryFolder copy;
        std::filesystem::copy(player->stage.engine.writable, copy.path(),
            std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
        const std::int64_t now = player->stage.engine.clock.utcMilliseconds();
        player.reset();
        auto again = std::make_unique<ClubPlayer>(ClubPlayer::Files{copy.path()}, url);
        setClock(*again, now);
        if (!url.empty()) {
            again->until([&] { return again->clubs().MyState().has_value(); });
            chest(*again).checkEventReward();  // its clock was right only after its start
        }
        return again;
    }
    static void setClock(ClubPlayer& player, std::int64_t now) {
        player.stage.engine.clock.setUtc(now);
        player.stage.game().clock.onServerUTCRecieved(now);
        player.stage.driver.wait(1);
    }
    void run(Calendar::Kind kind, std::int64_t begins, std::int64_t ends) {
        const std::int64_t now = server.utcMilliseconds() / 1000;
        server.department<Calendar>()->add({kind, now + begins * hour, now + ends * hour});
    }
    static void win(ClubPlayer& player, int keys) {
        player.until([&] { return chest(player).GetState() == State::TournamentProgress; });
        player.stage.game().feature<GameEventsManager>()->addPoints(EventType::CLUB_EVENT, keys);
        player.stage.game().SaveWhiteboardData();
        player.stage.driver.wait(1);
    }
    static ClubTeamEvent& chest(ClubPlayer& player) {
        return player.stage.game().feature<ClubEvents>()->of(EventType::CLUB_EVENT);
    }
    static void press(ClubPlayer& player, const std::string& button) {
        player.stage.driver.waitFor(button, [&] { return player.stage.driver.pressable(button) != nullptr; });
        player.stage.driver.wait(0.5);  // it comes in
        player.stage.press(button);
    }

    GameServer server;
    int club = 0;
};

TEST_F(ClubEventsTest, EachGetsWhatTheClubAndHisOwnKeysHaveBroughtOnce) {
    run(Calendar::Kind::clubChest, -1, 48);
    auto mia = come("Mia"), ben = come("Ben"), kim = come("Kim");
    win(*kim, 30);
    win(*mia, 60);
    mia->until([&] { return mia->stage.shown("ClubChestEvent(Clone)"); });  // she is in
    mia->until([&] { return mia->textIn("ClubHouseInfoHeader", "textConteiner/TextGreenAmount") == "90"; });
    press(*mia, "ClubChestEvent(Clone)/Panel/Button");
    kim->until([&] { return kim->stage.valueOf(CLUB_CHEST_EVENT_LEADERBOARD_PLACE) == 2; });
    press(*kim, "ClubChestEvent(Clone)/Panel/Button");
    kim->clubs().LeaveMyClub();
    kim->until([&] { return !kim->clubs().isInClub(); });

    // The end comes while one plays a level, and another has no connection.
    ben->until([&] { return chest(*ben).GetState() == State::TournamentProgress; });
    ben = comeAgain(std::move(ben), "");
    win(*ben, 50);
    ASSERT_TRUE(mia->stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular));
    mia->stage.driver.wait(1);
    server.pushOn(49 * hour);
    for (ClubPlayer* each : {mia.get(), ben.get(), kim.get()}) setClock(*each, server.utcMilliseconds());

    ben = comeAgain(std::move(ben), server.url());
    const int bensCoins = ben->coins();
    press(*ben, "ClubChestRewardBasicAll(Clone)/Panel/ButtonReward");  // opens by itself
    EXPECT_EQ(ben->coins(), bensCoins + 45) << "the second of a club with more than 100 keys";
    EXPECT_EQ(ben->stage.valueOf(CLUB_CHEST_EVENT_POINTS), 0);

    mia->stage.game().BackFromLevelToMeta();
    const int miasCoins = mia->coins();
    press(*mia, "ClubChesEventButton");
    mia->until([&] { return mia->stage.shown("ClubChestRewardBasicAll(Clone)"); });
    mia = comeAgain(std::move(mia), server.url());
    EXPECT_EQ(mia->coins(), miasCoins);
    press(*mia, "ClubChestRewardBasicAll(Clone)/Panel/ButtonReward");
    EXPECT_EQ(mia->coins(), miasCoins + 60);
    mia = comeAgain(std::move(mia), server.url());
    mia->stage.driver.wait(8);
    EXPECT_EQ(chest(*mia).GetState(), State::None);
    EXPECT_EQ(mia->coins(), miasCoins + 60);

    kim->until(
        [&] { return !kim->clubs().MyState()->events.empty() || (kim->clubs().RequestMyState(), false); });
    const int kimsCoins = kim->coins();
    press(*kim, "ClubChesEventButton");
    press(*kim, "ClubChestRewardComplimenaryAll(Clone)/Panel/ButtonReward");
    EXPECT_EQ(kim->coins(), kimsCoins);
    EXPECT_EQ(chest(*kim).GetState(), State::None);
}

TEST_F(ClubEventsTest, WhoBringsTooLittleOrHasNoClubGetsNothing) {
    run(Calendar::Kind::clubChest, -1, 2);
    auto mia = come("Mia"), ben = come("Ben");
    win(*mia, 4);
    win(*ben, 20);
    ben->until([&] { return ben->stage.shown("ClubChestEvent(Clone)"); });
    ben->clubs().LeaveMyClub();
    press(*ben, "ClubChestEvent(Clone)/Panel/KickedOut/ButtonJoin");
    ben->until([&] { return ben->manager().GetPopupController() != nullptr; });
    ben->manager().HideMain();
    press(*ben, "ClubChesEventButton");
    EXPECT_TRUE(ben->stage.shown("OutOfClubChestEvent(Clone)"));
    server.pushOn(3 * hour);
    setClock(*mia, server.utcMilliseconds());
    EXPECT_EQ(chest(*mia).GetState(), State::None);
    setClock(*ben, server.utcMilliseconds());
    EXPECT_EQ(chest(*ben).GetState(), State::Ready);
    ben = comeAgain(std::move(ben), server.url());
    ben->until([&] { return chest(*ben).GetState() == State::None; });
}

// One that counts for a club, as those of clubs against clubs do.
struct Relics : ClubTeamEvent {
    using ClubTeamEvent::ClubTeamEvent;
    void checkEventReward() override {}
    void RequestLeaderBoard() override {}
    void onButtonClick() override {}
    void OpenLeaderBoardPopup() override {}
    void OpenTournamentRewardPopup() override {}
    void onValueChanged() override {}
};

TEST_F(ClubEventsTest, EachRunKnowsForWhichClubOnePlays) {
    run(Calendar::Kind::relics, -1, 2);
    run(Calendar::Kind::relics, 4, 6);
    auto mia = come("Mia");
    LeaguePopups popups(mia->stage.game());
    ClubEventRow row = clubEventRows().front();
    row.list.event = EventType::RELIC_HUNTER;
    row.list.rewardTaken = RELIC_HUNTER_EVENT_REWARD_RECIEVED;
    row.list.place = RELIC_HUNTER_EVENT_LEADERBOARD_PLACE;
    row.validClub = RELIC_HUNTER_LAST_VALID_CLUB_ID;
    Relics relics(mia->stage.game(), row, popups);
    relics.begin();
    auto& events = *mia->stage.game().feature<GameEventsManager>();
    for (const int pushed : {0, 5}) {
        server.pushOn(static_cast<Seconds>(pushed * hour));
        setClock(*mia, server.utcMilliseconds());
        events.checkEvents();
        EXPECT_TRUE(events.counts(EventType::RELIC_HUNTER));
        EXPECT_EQ(mia->stage.valueOf(RELIC_HUNTER_LAST_VALID_CLUB_ID), club);
        EXPECT_EQ(mia->stage.valueOf(RELIC_HUNTER_EVENT_REWARD_RECIEVED), 0);
        mia->stage.set(RELIC_HUNTER_EVENT_REWARD_RECIEVED, 1);
    }
}

}  // namespace
