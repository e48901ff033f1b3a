#include "GameStage.h"
#include "LevelPlayer.h"
#include "content/AssetManager.h"
#include "level/LevelManager.h"
#include "platform/AudioManager.h"
#include "player/Reasons.h"
#include "player/ids/BoosterIds.h"
#include "player/ids/DeviceIds.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <iostream>

namespace {

using enum WhiteboardPredefinedId;

// Notes each sound that is played, beginning with a new player on the island.
class SoundTest : public testing::Test, protected GameStage {
protected:
    SoundTest() : GameStage({.wholeIsland = true}) {
        engine.sounds.OnPlay.connect([this](const SoundClip& clip, const SoundPlay& how) {
            std::string name(std::string_view(clip.key()).substr(std::string_view("sounds/").size()));
            for (const char* drawn : {"tiles-quorb", "powerup-collect"})
                if (name.starts_with(drawn)) name = drawn;
            m_heard.push_back({engine.clock.game() + how.after, name, how.pitch});
        });
    }
    ~SoundTest() override { engine.sounds.OnPlay.disconnectAll(); }  // closing popups play sounds
    // All sounds since the last call, in the order in which they are heard.
    std::vector<std::string> heard() {
        std::vector<std::string> names;
        std::ranges::stable_sort(m_heard, {}, &Heard::at);
        for (const Heard& each : m_heard) {
            std::cout << fmt::format("{:7.2f} s  {}\n", each.at, each.name);
            names.push_back(each.name);
        }
        m_heard.clear();
        return names;
    }
    [[nodiscard]] std::vector<float> pitchesOf(std::string_view name) const {
        std::vector<float> pitches;
        for (const Heard& each : m_heard)
            if (each.name == name) pitches.push_back(each.pitch);
        return pitches;
    }
    [[nodiscard]] float musicGain() { return engine.sounds.mixer().gain("music"); }

    struct Heard {
        Seconds at;
        std::string name;
        float pitch;
    };
    std::vector<Heard> m_heard;
    LevelPlayer player{driver};
};

TEST_F(SoundTest, EverythingInAWholeLevelIsHeard) {
    using testing::AllOf;
    using testing::AnyOf;
    using testing::Contains;
    using testing::IsSupersetOf;
    set(PICKAXE_ENABLED, 1);
    set(PICKAXE_COUNT, 1);
    press("ButtonPlay");
    press("ButtonPlay");
    player.waitForBoard();
    EXPECT_THAT(heard(), IsSupersetOf({"button-click", "popup-open", "popup-close", "level-lagoon"}));

    press("BoosterHolder04");
    player.tap({4, 4});
    player.waitForBoard();
    EXPECT_THAT(heard(), Contains("shovelbooster-hit"));

    player.play(2);
    const int left = levelManager().board()->turns().GetTurnsLeft();
    levelManager().board()->turns().setTurnsLeft(4);
    player.play(1);
    EXPECT_THAT(heard(), AllOf(Contains("moves-left"), Contains(AnyOf("tiles-quorb", "powerup-collect"))));
    levelManager().board()->turns().setTurnsLeft(left);

    player.playToEnd();
    driver.waitFor(
        "the cheer", [this] { return shown("AllGolasComplited(Clone)"); }, 20);
    driver.wait(0.5);
    EXPECT_FLOAT_EQ(musicGain(), gainOf(-9));
    EXPECT_THAT(heard(), IsSupersetOf({"goal-complete", "all-goals"}));

    driver.waitFor(
        "the reward", [this] { return shown("WinPopupNew3(Clone)"); }, 60);
    driver.wait(0.5);
    EXPECT_FLOAT_EQ(musicGain(), gainOf(-9));
    EXPECT_THAT(heard(), IsSupersetOf({"coin", "win"}));

    press("ButtonContinue");
    driver.wait(1.2);
    const std::vector<float> coins = pitchesOf("coin");
    EXPECT_GT(coins.size(), 3u);
    EXPECT_TRUE(std::ranges::is_sorted(coins, std::less_equal()));  // the coins sound higher and higher
    driver.waitFor(
        "the island", [this] { return game().Mode() == GameMode::Metagame; }, 20);
    driver.wait(1.5);
    EXPECT_FLOAT_EQ(musicGain(), 1);
    EXPECT_THAT(heard(), IsSupersetOf({"star", "popup-close", "island"}));
}

TEST_F(SoundTest, OutOfMovesIsHeardAndTheMusicStepsBack) {
    set(CURRENT_LEVEL, 2);
    press("ButtonPlay");
    press("ButtonPlay");
    player.waitForBoard();
    levelManager().board()->turns().setTurnsLeft(1);
    player.play(1);
    driver.waitFor(
        "the question", [this] { return shown("OutOfMovesRegular(Clone)"); }, 30);
    driver.wait(0.5);
    EXPECT_THAT(heard(), testing::Contains("lose"));
    EXPECT_FLOAT_EQ(musicGain(), gainOf(-9));
}

TEST_F(SoundTest, EachEventHasItsSound) {
    SoundsProvider& provider = game().feature<AudioManager>()->getSoundsProvider();
    for (int value = 1; value <= static_cast<int>(SOUND_EVENTS_SEA_HORSES_REMOVAL); ++value) {
        const auto event = static_cast<SOUND_EVENTS>(value);
        m_heard.clear();
        provider.PlaySoundEvent(event, 0);
        EXPECT_EQ(m_heard.size(), event == SOUND_EVENTS_COUNT ? 0u : 1u) << enumName(event);
    }
}

TEST_F(SoundTest, LeaguesAndClubsHaveTunesOfTheirOwn) {
    for (const auto& [popup, tune] : {std::pair("ConcertEvent/BoosterLeaderBoardEventOpen", "league-opens"),
             {"RainbowEvent/RainbowEventOpen", "league-opens"}, {"League/LeagueNoChange", "league-ends"},
             {"League/LeaguePromotion", "rank-won"}, {"League/LeagueDemotion", "rank-lost"},
             {"Club/JoinReward", "club-joined"}}) {
        m_heard.clear();
        SceneObject* const shown =
            game().assetManager.instantiate(fmt::format("Assets/Bundles/popup/{}", popup));
        driver.wait(0.5);
        EXPECT_FLOAT_EQ(musicGain(), gainOf(-9)) << popup;
        EXPECT_THAT(heard(), testing::Contains(tune)) << popup;
        shown->destroy();
        driver.wait(1.5);
    }
}

TEST_F(SoundTest, PayingWithCoinsIsHeardAndEarningThemIsNot) {
    game().purse.move({{COINS, 300}}, {Reasons::levelWon});
    driver.wait(0.1);
    EXPECT_THAT(heard(), testing::Not(testing::Contains("paid")));
    ASSERT_TRUE(game().purse.move({{COINS, -300}, {PICKAXE_COUNT, 1}}, {Reasons::item}));
    driver.wait(0.1);
    EXPECT_THAT(heard(), testing::Contains("paid"));
}

// The popup after the last level plays a fanfare, and then music. Its fire and fireworks are heard, too.
TEST_F(SoundTest, TheLastFeastHasATuneAndAFire) {
    SceneObject* const feast =
        game().assetManager.instantiate("Assets/Bundles/popup/MoreQuest&LevelsComingSoonLegendary");
    driver.wait(0.5);
    EXPECT_THAT(heard(), testing::IsSupersetOf({"win", "title", "fireworks", "bonfire"}));
    EXPECT_FLOAT_EQ(musicGain(), gainOf(-9));
    driver.wait(4);
    EXPECT_FLOAT_EQ(musicGain(), 1);
    feast->destroy();
    driver.wait(0.5);
    EXPECT_THAT(heard(), testing::Contains("island"));
}

// Music that was switched off stays off, whatever the player does next.
TEST_F(SoundTest, SwitchedOffMusicStaysOffAfterARestart) {
    press("ButtonSettings");
    driver.press(*driver.need("Settings(Clone)").find("Panel/Choices/Music/Switch"));
    EXPECT_EQ(valueOf(MUSIC), 0);
    GameStage next({.player = engine.writable});
    EXPECT_EQ(next.valueOf(MUSIC), 0);
    EXPECT_EQ(next.engine.sounds.mixer().gain("music"), 0);
}

}  // namespace
