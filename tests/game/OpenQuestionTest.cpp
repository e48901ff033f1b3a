// Some popups ask a question that makes sense only for a while. That time may end while the shop or a guide
// lies over the popup.

#include "game/club_events/ClubEventsStage.h"

#include "cavern/VesperCavernEventController.h"
#include "club_events/FlowersGenerator.h"
#include "level/LevelManager.h"
#include "meta/MetaGame.h"
#include "player/ids/ChallengeIds.h"
#include "player/ids/LeagueIds.h"
#include "player/ids/ShopIds.h"
#include "popups/PopupsManager.h"
#include "purchases/PurchaseService.h"

namespace {

using enum WhiteboardPredefinedId;

constexpr std::string_view shop = "ShopV3(Clone)/Panel/ButtonX";

class OpenQuestionTest : public ClubEventsStage {
protected:
    static void press(GameStage& stage, std::string_view button) {
        stage.driver.waitFor(button, [&] { return stage.driver.pressable(button) != nullptr; });
        stage.driver.wait(0.5);  // the button may still be moving in
        stage.press(button);
    }
    // Opens the shop or a guide over a popup that asks something, and calls `ends`, after which the
    // question makes no sense any more. Then the popup must be gone, and `next` can be pressed.
    static void expectToLeadOn(GameStage& stage, std::string_view popup, const std::function<void()>& ends,
        std::string_view next, std::string_view guide = {}, std::string_view outOfGuide = {}) {
        SCOPED_TRACE(fmt::format("{} under {}", popup, guide.empty() ? "the shop" : "its guide"));
        stage.driver.waitFor(popup, [&] { return stage.shown(popup); });
        stage.driver.wait(1);
        if (guide.empty())
            stage.game().popups.OpenBankPopup();
        else
            press(stage, guide);
        stage.driver.wait(1);
        ends();
        stage.driver.wait(1);
        press(stage, guide.empty() ? shop : outOfGuide);
        stage.driver.wait(0.5);
        EXPECT_FALSE(stage.shown(popup));
        press(stage, next);
    }
};

TEST_F(OpenQuestionTest, LivesThatComeBackLeadIntoTheLevel) {
    GameStage stage;
    stage.set(LIVES, 0);
    stage.game().hud.press("Play");
    expectToLeadOn(
        stage, "OutofLivesV2(Clone)", [&] { stage.set(LIVES, 1); },
        "playPopupRegular(Clone)/Panel/popup/ButtonPlay");
}

TEST_F(OpenQuestionTest, FlowersThatWakeUpAreNotAskedAbout) {
    event = EventType::FLOWER;
    run(Calendar::Kind::flowers, -1, 400);
    auto mia = come("Mia");
    mia->until([&] { return eventOf(*mia).isActive(); });
    Heart& game = mia->stage.game();
    const auto theyWake = [&] {
        server.pushOn(13 * hour);
        setClock(*mia, server.utcMilliseconds());
    };
    constexpr std::string_view asked[] = {"Refillflowers(Clone)", "FlowersConfirmation(Clone)"};
    for (const std::string_view popup : asked)
        for (const bool underGuide : {false, true}) {
            for (int lost = 0; lost < 5; ++lost) game.levelMoments.lost(PlayedLevel());
            if (popup == asked[0])
                game.levelMoments.beforeRetry(game, [] {});
            else
                game.feature<FlowersGenerator>()->askToRefill();
            const std::string guide = underGuide ? fmt::format("{}/Panel/ButtonInfo", popup) : "";
            expectToLeadOn(mia->stage, popup, theyWake, "ButtonSettings", guide, "ButtonClose");
            mia->stage.driver.pressKey(Key::back);
        }
}

TEST_F(OpenQuestionTest, NewLanternsLeadIntoTheCavernsLevel) {
    constexpr std::int64_t friday = 1'800'600'000'000;
    GameStage stage;
    for (const WhiteboardPredefinedId known : {CLUB_TUTORIAL_METAGAME, CHALLENGES_TUTORIAL_COMPLETE})
        stage.set(known, 1);
    stage.unlockBoosters();
    stage.engine.clock.setUtc(friday);
    stage.game().clock.onServerUTCRecieved(friday);
    stage.set(LOYALTY_RESET_TIME, stage.game().clock.midnight(2));
    stage.game().feature<GameEventsManager>()->checkEvents();
    stage.set(CURRENT_LEVEL, 30);
    press(stage, "ShowButton");
    stage.driver.waitFor("the cavern", [&] { return stage.shown("MetaGameVesperCavern(Clone)"); });
    stage.set(LANTERNS, 0);
    stage.driver.wait(2);
    stage.game().feature<VesperCavernEventController>()->createOutOfLanternsopup();
    expectToLeadOn(
        stage, "OutOfLanterns(Clone)", [&] { stage.set(LANTERNS, 1); },
        "playPopupRegular(Clone)/Panel/popup/ButtonPlay");
}

TEST_F(OpenQuestionTest, AnHourThatIsOverIsNotAnnouncedAnyMore) {
    constexpr std::int64_t saturday = 1'800'095'400'000;
    const TemporaryFolder folder;
    replaceFile(folder / "prices.json", R"({"products": {"gold_4.99": {"price": 4.99}}})");
    server.on("RequestLBSchedule", [](GameServer::Player&, const Json&) {
        return Json{{"$type", "ReplyLeaderboardsSchedule"},
            {"happyHourExtras", {{{"packName", "gold_4.99"}, {"happyHourExtraGold", 4000},
                                    {"happyHourExtraGoldPercent", 45}}}}};
    });
    GameStage stage({.gameServer = server.url(), .localStore = folder / "prices.json"});
    stage.driver.waitFor(
        "the store", [&] { return stage.game().feature<PurchaseService>()->IsInitialized(); });
    stage.driver.wait(1);
    stage.set(CURRENT_LEVEL, 7);
    stage.game().clock.onServerUTCRecieved(saturday);
    expectToLeadOn(
        stage, "SpecialOfferHappyHour(Clone)",
        [&] { stage.game().clock.onServerUTCRecieved(saturday + 72 * hour * 1000); }, "ButtonPlay");
}

TEST_F(OpenQuestionTest, AnArenaThatEndsLeadsHome) {
    run(Calendar::Kind::arena, -1, 48);
    ClubPlayer mia("Mia", server.url());
    GameStage& stage = mia.stage;
    stage.set(LEGENDARY_ARENA_ANNOUNCEMENT, 1);
    stage.set(CURRENT_LEVEL, 10'000);
    stage.set(LIVES, 5);
    const auto& events = *stage.game().feature<GameEventsManager>();
    mia.until([&] { return events.IsGameEventActive(EventType::LEGENDARY_ARENA); });
    ASSERT_TRUE(stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Legendary));
    stage.driver.wait(1);
    static_cast<ILevelManager&>(stage.levelManager()).OnOutOfMoveTime();
    const auto ends = [&] {
        server.pushOn(60 * hour);
        setClock(mia, server.utcMilliseconds());
    };
    expectToLeadOn(stage, "OutOfMovesLegendary(Clone)", ends, "ButtonReward");
    EXPECT_TRUE(stage.island().Root()->active());
}

}  // namespace
