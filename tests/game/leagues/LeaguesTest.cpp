// The events in which players compete for a place, over the game server: from the first point to the next league.

#include "leagues/Leagues.h"

#include "events/GameEventsManager.h"
#include "game/GameStage.h"
#include "player/MonotonicTimer.h"
#include "support/GameServer.h"
#include "support/departments/Calendar.h"
#include "ui/Parts.h"

#include <gmock/gmock.h>

namespace {

using enum WhiteboardPredefinedId;
using testing::ElementsAre;
using State = LeagueEventController::EventUIState;

constexpr std::int64_t hour = 3600;

TEST(Ranking, EqualScoresShareAPlace) {
    const auto placesOf = [](const std::vector<int>& scores) {
        std::vector<Leaderboard::Player> players;
        for (const int score : scores) players.push_back({.id = score, .score = score});
        std::vector<int> places;
        for (const TournamentPlayer& row : Ranking(std::move(players), 0).rows) places.push_back(row.place);
        return places;
    };
    EXPECT_THAT(placesOf({30, 50, 40, 40}), ElementsAre(1, 2, 2, 4));
    EXPECT_THAT(placesOf({5, 5, 5, 5}), ElementsAre(1, 1, 1, 1));
    EXPECT_THAT(placesOf({9, 7, 7, 7, 3}), ElementsAre(1, 2, 2, 2, 5));
}

TEST(Ranking, OnlyWhoHasAPlaceRisesOrFalls) {
    for (const auto& [league, place, rises, falls] :
        {std::tuple(3, 5, true, false), std::tuple(3, 6, false, false), std::tuple(3, 15, false, false),
            std::tuple(3, 16, false, true), std::tuple(6, 1, false, false), std::tuple(0, 20, false, false),
            std::tuple(3, 0, false, false)}) {
        const Leaderboard board{.league = league, .upLeague = 6, .downLeague = 15};
        EXPECT_EQ(board.rises(place), rises) << league << " " << place;
        EXPECT_EQ(board.falls(place), falls) << league << " " << place;
    }
}

class LeaguesTest : public testing::Test {
protected:
    LeaguesTest() {
        const std::int64_t now = server.utcMilliseconds() / 1000;
        server.department<Calendar>()->add({Calendar::Kind::booster, now - hour, now + 48 * hour});
        stage.emplace(GameStageOptions{.gameServer = server.url()});
        takeDailyGift();
        stage->game().whiteboard.PlayerName = "Robin";
        stage->set(BOOSTER_ANNOUNCEMENT, 1);
        stage->set(CURRENT_LEVEL, 30);
        stage->driver.waitFor(
            "the event", [this] { return league().GetState() == State::TournamentProgress; });
    }
    void takeDailyGift() { stage->set(LOYALTY_RESET_TIME, stage->game().clock.midnight(2)); }
    LeagueEventController& league() { return stage->game().feature<Leagues>()->of(EventType::BOOSTER); }
    void score(int points) {
        stage->game().feature<GameEventsManager>()->addPoints(EventType::BOOSTER, points);
    }
    void until(const std::string& what, const std::function<bool()>& isSo) {
        stage->driver.waitFor(what, isSo);
    }
    void pushOn(std::int64_t hours) {
        server.pushOn(static_cast<Seconds>(hours * hour));
        stage->engine.clock.setUtc(server.utcMilliseconds());
        stage->game().clock.onServerUTCRecieved(server.utcMilliseconds());
        takeDailyGift();
        stage->driver.wait(1);
    }
    void press(std::string_view button) {
        until(std::string(button), [&] { return stage->driver.pressable(button) != nullptr; });
        stage->driver.wait(0.5);  // it comes in
        stage->press(button);
    }

    GameServer server;
    std::optional<GameStage> stage;
};

TEST_F(LeaguesTest, WhoIsFirstGetsTheChestOnceAndRises) {
    press("LeaderBoardButton");  // tells what there is to win
    press("BoosterLeaderBoardEventOpen(Clone)/Panel/ButtonClose");
    score(league().placementScore() - 1);
    stage->driver.wait(2);
    EXPECT_FALSE(league().isPlayerPlacedInLeaderBoard());
    const int lives = stage->valueOf(INFINITE_LIFES_WAITING);
    score(1'000'000);
    EXPECT_GT(stage->valueOf(INFINITE_LIFES_WAITING), lives);
    until("the list", [this] { return league().isPlayerPlacedInLeaderBoard(); });

    press("Reward(Clone)/Panel/ButtonClose");  // what the first points brought
    until("his row", [this] { return stage->valueOf(BOOSTER_EVENT_LEADERBOARD_PLACE) == 1; });
    press("LeagueIntroducing(Clone)/Panel/ButtonClose");
    press("BoosterLeaderboardEvent(Clone)/Panel/Button");

    pushOn(60);
    EXPECT_EQ(league().GetState(), State::Ready);
    press("LeaderBoardButton");
    press("ButtonReward");
    const int coins = stage->valueOf(COINS);
    EXPECT_EQ(stage->valueOf(LAST_LEAGUE_EVENT_REWARD_RECIEVED), 1);
    press("ButtonClaim");
    EXPECT_EQ(stage->valueOf(LEAGUE), 1);
    EXPECT_EQ(league().GetState(), State::None);
    stage->driver.wait(6);
    EXPECT_EQ(stage->valueOf(COINS), coins);
    EXPECT_FALSE(stage->shown("LeaderBoardButton"));
}

}  // namespace
