// Features plugged into a game: when they are built, and how a feature can make the game wait.

#include "GameStage.h"

#include "IslandMoments.h"
#include "content/AssetManager.h"
#include "friends/Invitations.h"
#include "level/LevelManager.h"
#include "platform/DeviceServices.h"
#include "platform/PressedButtons.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

// The game builds the features and services itself, so they report to the tests through this one
// list. It outlives each test, which is why the tests that read it clear it first.
std::vector<std::string> heard;

// Writes down when it is built, when it begins and what reaches it from the island. It connects in
// begin() and not in the constructor, and passes itself as the owner of both connections.
class Lanterns : public Feature {
public:
    explicit Lanterns(Heart& game) : m_game(game) { heard.emplace_back("made"); }
    void begin() override {
        // The two wordings let the test see that no LevelManager was there, so the feature was
        // built for the island and not for a level.
        heard.emplace_back(m_game.feature<LevelManager>() ? "begins in a level" : "begins");
        m_game.hud.button("ButtonPlay", *this, [] { heard.emplace_back("pressed"); });
        m_game.islandMoments.shown.connect(
            *this, [](int times) { heard.push_back("shown " + std::to_string(times)); });
    }

private:
    Heart& m_game;
};

TEST(FeaturesTest, AreBuiltAtTheirTimeAndHearOfTheIsland) {
    heard.clear();
    std::vector<FeatureType> rows(allFeatures().begin(), allFeatures().end());
    rows.push_back(feature<Lanterns>(FeatureType::Built::withIsland));
    GameStage stage({.features = rows});
    ASSERT_TRUE(stage.game().feature<Lanterns>());
    // The island must have been shown before the press, or the list would have another order.
    stage.driver.wait(0.1);
    stage.press("ButtonPlay");
    EXPECT_THAT(heard, ElementsAre("made", "begins", "shown 1", "pressed"));
}

// A service is built once from the Program, while begin() is called for each new game. It
// therefore keeps the Engine, which stays, and not the Heart, which a reload replaces.
class Queue : public Service {
public:
    explicit Queue(Program& program) : m_engine(program.engine) { heard.emplace_back("made"); }
    void begin(Heart& game) override {
        EXPECT_EQ(&game, Heart::of(m_engine.scene));
        EXPECT_EQ(game.feature<Queue>(), this);
        game.saved.connectOnce(this, &Queue::send);
        heard.emplace_back("begins");
    }

private:
    void send() {
        // A game may save several times in a row. Only the first save after another entry is
        // written down, so the test doesn't depend on their number.
        if (heard.back() != "sends") heard.emplace_back("sends");
    }
    Engine& m_engine;
};

TEST(FeaturesTest, AServiceOutlivesAReloadAndHearsOfEachGame) {
    heard.clear();
    std::vector<FeatureType> rows(allFeatures().begin(), allFeatures().end());
    rows.push_back(service<Queue>());
    GameStage stage({.features = rows});
    // This Ref turns false once the first game is gone, which shows that the reload really made a
    // new one.
    const Ref<Heart> first = stage.game();
    stage.game().ReloadGame();
    stage.driver.waitFor("the game again", [&] { return stage.shown("CanvasSplashScreen(Clone)"); });
    EXPECT_FALSE(first);
    stage.game().SaveWhiteboardData();
    // "made" comes once and "begins" twice. The first "sends" comes before the second game begins,
    // without the test asking for a save.
    EXPECT_THAT(heard, ElementsAre("made", "begins", "sends", "begins", "sends"));
}

// A phone whose answer about its advertising id comes late.
struct SlowPhone {
    // The request is replaced by one that only keeps the callback. The list is static, so the
    // callbacks outlast the feature and the game that asked, and can be answered when that game is
    // gone.
    explicit SlowPhone(Heart& game) {
        game.engine.scene.shared<DeviceServices>().requestAdvertisingId = [](const auto& answer) {
            asked.push_back(answer);
        };
    }
    static inline std::vector<std::function<void(const AdvertisingId&)>> asked;
};

// The device, the content and the player's presses don't stop while one game ends and the next one begins.
TEST(FeaturesTest, WhatGoesOnBetweenTwoGamesReachesNeither) {
    std::vector<FeatureType> rows{feature<SlowPhone>(FeatureType::Built::always)};
    std::ranges::copy(allFeatures(), std::back_inserter(rows));
    GameStage stage({.features = rows});
    Scene& scene = stage.engine.scene;
    AssetManager& assets = stage.game().assetManager;
    auto& services = scene.shared<DeviceServices>();
    // The asset manager was reached through the first game but is used after that game has ended,
    // so it must not belong to the game.
    const auto tellAll = [&] {
        assets.specialOffers.OnDownloadStart(3);
        assets.specialOffers.OnDownloadEnd();
        assets.specialOffers.OnDone();
        assets.levels.OnDownloadEnd();
        services.facebookManager->OnLogin("token");
        services.facebookManager->OnSent({});
        services.googleManager->SetSignIn(!services.googleManager->IsLoggedIn());
        services.host->OnMessage("PlayTogetherConnectionSucc", "7");
        // The list is emptied before the first answer is given. A callback that asks again then
        // adds to the new list, not to the one being walked through.
        for (const auto& answer : std::exchange(SlowPhone::asked, {})) answer({.id = "ad-7"});
        scene.shared<PressedButtons>().OnPressed("Panel/FacbookBtn");
        scene.tellPaused(true);
        scene.tellPaused(false);
    };
    services.links->receive("corvane:?pid=x");
    const Ref<Heart> last = stage.game();
    last->ReloadGame();
    int between = 0;
    // The old game must be gone, and the new one still without its Invitations, for a round to
    // count as between the two. The messages are sent in each such round.
    stage.driver.waitFor("the next game", [&] {
        if (last) return false;
        if (Heart::of(scene)->feature<Invitations>()) return true;
        tellAll();
        ++between;
        return false;
    });
    // If no round fell between the games, nothing was tested.
    EXPECT_GT(between, 0);
    EXPECT_TRUE(stage.game().feature<Invitations>()->waits()) << "what has come meanwhile isn't lost";
    // tellAll empties this list, so what is in it now was asked for after the last round: the new
    // game has made its own request.
    EXPECT_FALSE(SlowPhone::asked.empty());
}

TEST(RankedEventTest, TellsTheFirstRankBeforeTheOthersWhoeverCameFirst) {
    // The listeners connect in the reverse of the expected order. The one without a rank belongs
    // between the first and the last.
    RankedEvent<int> moment;
    std::string told;
    moment.at(Rank::last).connect([&](int) { told += 'c'; });
    moment.connect([&](int) { told += 'b'; });
    moment.at(Rank::first).connect([&](int) { told += 'a'; });
    moment(1);
    EXPECT_EQ(told, "abc");
}

struct Holder : Tracked {};

TEST(HeldMomentTest, GoesOnWhenEachListenerHasHandedBack) {
    // The first listener keeps its GoOn, so the moment stops there with only 1 seen. The second
    // would never hand back, but it is destroyed meanwhile and is skipped. The third hands back at
    // once, which brings the 4.
    HeldMoment moment;
    Holder waits, first, third;
    auto second = std::make_unique<Holder>();
    std::vector<int> seen;
    HeldMoment::GoOn goOn;
    moment.connect(first, [&](HeldMoment::GoOn on) {
        seen.push_back(1);
        goOn = std::move(on);
    });
    moment.connect(*second, [&](const HeldMoment::GoOn&) { seen.push_back(2); });
    moment.connect(third, [&](const HeldMoment::GoOn& on) {
        seen.push_back(3);
        on();
    });
    moment(waits, [&] { seen.push_back(4); });
    EXPECT_THAT(seen, ElementsAre(1));
    second.reset();  // a listener that is gone holds nothing up
    goOn();
    goOn();  // a second call changes nothing
    EXPECT_THAT(seen, ElementsAre(1, 3, 4));
}

TEST(HeldMomentTest, ComesToNothingWhenWhoeverWaitedIsGone) {
    HeldMoment moment;
    Holder owner;
    auto waits = std::make_unique<Holder>();
    HeldMoment::GoOn goOn;
    bool went = false;
    moment.connect(owner, [&](HeldMoment::GoOn on) { goOn = std::move(on); });
    moment(*waits, [&] { went = true; });
    // The GoOn is still held by the test after the one who waited has gone. Calling it must then
    // do nothing.
    waits.reset();
    goOn();
    EXPECT_FALSE(went);
}

}  // namespace
