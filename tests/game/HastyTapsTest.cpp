// A player who taps once too often by accident doesn't pay for anything.

#include "HastyThumb.h"
#include "Walk.h"

#include "Board.h"
#include "LevelPlayer.h"
#include "clubs/Clubs.h"
#include "level/LevelManager.h"
#include "level/StockBooster.h"
#include "player/ids/ClubIds.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace {

using enum WhiteboardPredefinedId;

// One row of the table below. `last` may be left out, and then nothing covers the button before it
// is tapped.
struct Place {
    std::string_view name;
    std::string_view way;     // steps of a Walk
    std::string_view button;  // the button that is tapped after these steps
    std::string_view last;    // steps that then cover the button; its place is tapped all the same
    friend void PrintTo(const Place& place, std::ostream* out) { *out << place.name; }
};

// The names become parts of test names, so they must differ and hold only letters, digits and
// underscores.
constexpr Place places[] = {
    {"PlayOn", "press ButtonPlay\npress ButtonPlay\nlose", "ButtonSpeedUp"},
    {"GiveUp", "press ButtonPlay\npress ButtonPlay\nlose", "ButtonGiveUp"},
    {"MoreOffers", "press ButtonCoins", "MoreOffers(Clone)"},
    {"APacksPrice", "press ButtonCoins\npress MoreOffers(Clone)",
        "ShopV3(Clone)/Panel/Ground/ExtendedScroll/Window/Content/BoosterPacksHolder/holder/"
        "singleCoinBooster(Clone)/ButtonRefill"},
    {"Gold", "press ButtonCoins",
        "ShopV3(Clone)/Panel/Ground/MiniScroll/Golds1/Upper/GoldRegular(Clone)/BtnG"},
    {"GoldInALevel", "set COINS 10\npress ButtonPlay\npress ButtonPlay\nlose\npress ButtonSpeedUp",
        "ShopV3(Clone)/Panel/Ground/MiniScroll/Golds1/Upper/GoldRegular(Clone)/BtnG"},
    {"ABoosterBeforeALevel", "press ButtonPlay\npress BoosterHolder01", "ButtonBuy"},
    {"APickaxe", "press ButtonPlay\npress ButtonPlay\nturns 1\npress BoosterHolder04", "ButtonBuy"},
    {"APopupInALevel", "press ButtonPlay\npress ButtonPlay\nturns 1\npress ButtonChibi", "ButtonClose"},
    {"ABadge", "press ButtonClub\npress ButtonCreateNewClub\nwrite BgName Lemon Sailors", "ButtonCreate",
        "press ButtonBrowse"},
    {"NewsOfAnEvent", "run booster 48", "ContinueButton"},
};

class HastyTapsTest : public testing::TestWithParam<Place> {
protected:
    // `coins` is the change made by the taps, negative if the player paid. `all` is a text, so
    // that two runs can be compared as a whole and a failure shows both.
    struct Outcome {
        int coins = 0;
        std::string all;  // what the player has and sees
    };
    // Taps a button so many times, and returns what the player has and sees afterwards. The finger
    // stays down for a moment each time.
    static Outcome after(const Place& place, int taps, Seconds apart = 0.19) {
        // Each call starts its own server, folder and stage, so no run inherits coins or open
        // popups from the one before.
        GameServer server;
        const TemporaryFolder folder;
        replaceFile(folder / "prices.json", R"({"products": {"gold_0.99": {"price": 0.99}}})");
        GameStage stage(
            {.firstScreen = true, .gameServer = server.url(), .localStore = folder / "prices.json"});
        stage.set(CLUB_TUTORIAL_METAGAME, 1);
        stage.set(CLUB_TUTORIAL_JOIN_REWARD_RECIEVED, 1);
        stage.set(CURRENT_LEVEL, 62);
        stage.set(COINS, 3000);
        stage.unlockBoosters();
        Walk walk(server, stage, 10);
        Driver& driver = stage.driver;
        driver.press("ButtonPlay");
        driver.wait(2);  // the first screen closes
        walk.steps(place.way);
        // The button has to be pressable before its place is read, since the pointer is
        // dereferenced right after.
        driver.waitFor(place.button, [&] { return driver.pressable(place.button) != nullptr; });
        driver.wait(1);
        // The place is kept as a point because the steps in `last` may cover the button. The taps
        // then land on whatever lies there.
        const glm::vec2 at = driver.placeOf(*driver.pressable(place.button));
        walk.steps(place.last);
        driver.wait(1);
        // Counted only now, so what the steps on the way have cost isn't laid to the taps.
        const int before = stage.valueOf(COINS);
        for (int i = 0; i < taps; ++i) {
            // With the usual 0.19 s the finger is down for 0.15 s and up for 0.04 s; with 0.4 s it
            // is up for 0.25 s. `apart` must not be less than `stays`, or the second wait would be
            // negative.
            constexpr Seconds stays = 0.15;
            stage.engine.input.press(at);
            driver.wait(stays);
            stage.engine.input.release();
            driver.wait(apart - stays);
        }
        // Popups and purchases set off by the taps get time to finish, or the runs would be
        // compared halfway.
        driver.wait(4);
        std::string result = fmt::format("{} coins, {} lives", stage.valueOf(COINS), stage.valueOf(LIVES));
        for (const StockBooster& booster : stockBoosters())
            result += fmt::format(", {} {}", enumName(booster.amountId), stage.valueOf(booster.amountId));
        // Only a level has a board, so the moves are added in that mode alone.
        if (stage.game().Mode() == GameMode::Core)
            result += fmt::format(", {} moves", stage.levelManager().board()->turns().GetTurnsLeft());
        // The active roots show which screens are open, so a second tap that only opens or closes
        // something is noticed too.
        for (const auto& root : stage.engine.scene.roots())
            if (root->activeSelf()) result += "\n" + root->name();
        return {stage.valueOf(COINS) - before, result};
    }
};
INSTANTIATE_TEST_SUITE_P(All, HastyTapsTest, testing::ValuesIn(places),
    [](const auto& row) { return std::string(row.param.name); });

TEST_P(HastyTapsTest, CostNoMoreThanOne) {
    const Outcome once = after(GetParam(), 1);
    // Two and five quick taps must leave the same coins, lives, boosters, moves and open screens
    // as a single one.
    for (const int taps : {2, 5}) EXPECT_EQ(after(GetParam(), taps).all, once.all) << taps;
    // Slow taps may be intended, so they may do more than a single tap. But the player must not pay again.
    EXPECT_EQ(after(GetParam(), 5, 0.4).coins, once.coins);
}

// The player goes on tapping, each 0.7 s, when the question comes.
TEST(SlowThumbTest, PaysNothingBeforeThePlayerCanHaveSeenThatTheMovesHaveRunOut) {
    for (const std::string_view button : {"ButtonSpeedUp", "ButtonGiveUp", "ButtonClose"}) {
        SCOPED_TRACE(button);
        GameServer server;
        GameStage stage({.gameServer = server.url()});
        stage.set(CURRENT_LEVEL, 20);
        stage.set(COINS, 3000);
        stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
        Walk(server, stage, 10).steps("lose");
        stage.driver.waitFor("the question", [&] { return stage.shown(button); });
        const auto has = [&] { return std::pair(stage.valueOf(COINS), stage.valueOf(LIVES)); };
        const auto before = has();
        int taps = 0;
        // Stops as soon as coins or lives change. Nine taps are the limit, so a button that never
        // answers makes the test fail instead of hang.
        for (; taps < 9 && has() == before; ++taps) {
            stage.driver.tapAt(stage.driver.placeOf(stage.driver.need(button)));
            // Together with the time that the tap itself takes, this makes the 0.7 s.
            stage.driver.wait(0.52);
        }
        // The taps fall at about 0, 0.7, 1.4 and 2.1 s. The first three come too early, and the
        // fourth is the one that changes something and ends the loop.
        EXPECT_EQ(taps, 4) << "three within 1.5 s, and then he is heard";
    }
}

TEST(HastyKeyTest, WhoClosesTheShopDoesNotGiveUpTheLevelBehindIt) {
    GameServer server;
    GameStage stage({.gameServer = server.url()});
    stage.set(CURRENT_LEVEL, 20);
    stage.set(COINS, 10);
    stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
    Walk(server, stage, 10).steps("lose\npress ButtonSpeedUp");
    stage.driver.wait(1);
    stage.driver.press("ButtonX");
    // The key comes a quarter of a second after the shop was closed, when it may still have been
    // meant for the shop.
    stage.driver.wait(0.25);
    // After the first key the question must still be there; after the second, two seconds later,
    // it must be gone. EXPECT_NE says both: what is shown must be the opposite of `seen`.
    for (const bool seen : {false, true}) {
        stage.driver.pressKey(Key::back);
        stage.driver.wait(2);
        EXPECT_NE(stage.shown("ButtonGiveUp"), seen);
    }
}

// A second tap at the same place is too early for the player to have seen the new tiles there.
TEST(HastyThumbTest, ASecondTapAtOnePlaceCostsNoMoveAndOneOnAnotherGroupDoes) {
    LooseRandom::repeat();
    int twice = 0, another = 0, counted = 0, turns = 0;
    for (const int level : {12, 21, 30}) {
        GameStage stage;
        stage.set(CURRENT_LEVEL, level);
        stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
        HastyThumb thumb(stage, 7);
        for (int i = 0; i < 6; ++i) {
            // An empty result means that this try gave nothing to judge, so it is neither checked
            // nor counted.
            if (const std::optional<int> moves = thumb.tapTwice()) {
                ++twice;
                EXPECT_LE(*moves, 1) << "level " << level;
            }
            const std::optional<int> moves = thumb.tapAnother();
            another += moves.has_value();
            // An empty optional never equals 2, so only tries that took place and cost both moves
            // are counted.
            counted += moves == 2;
            if (const std::optional<int> ofThree = thumb.takeTurns()) {
                ++turns;
                EXPECT_LE(*ofThree, 2) << "level " << level;
            }
        }
    }
    // Three levels with six rounds each give at most 18 tries of each kind. The bounds make sure
    // that enough of them took place.
    EXPECT_GT(twice, 12);
    EXPECT_GT(another, 6);
    EXPECT_GT(turns, 6);
    // At least three quarters of the pairs must have cost two moves: with 8 pairs, 6 are enough.
    EXPECT_GE(counted * 4, another * 3) << "the first one may set off what takes longer";
}

}  // namespace
