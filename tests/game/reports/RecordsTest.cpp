// What the back office hears of each side of the game.

#include "LoopbackServer.h"
#include "OwnFolders.h"
#include "departments/Calendar.h"
#include "departments/Clubs.h"
#include "game/friends/ScriptedNetwork.h"
#include "game/reports/Reported.h"
#include "player/ids/ChallengeIds.h"
#include "player/ids/ClubIds.h"
#include "player/ids/LeagueIds.h"
#include "player/ids/ShopIds.h"
#include "player/ids/StoryIds.h"
#include "support/ExpectLog.h"

#include "LevelMoments.h"
#include "LevelPlayer.h"
#include "Story.h"
#include "clubs/Clubs.h"
#include "content/AssetManager.h"
#include "content/BalanceData.h"
#include "events/GameEventsManager.h"
#include "gifts/LoyaltyManager.h"
#include "leagues/Leagues.h"
#include "level/LevelManager.h"
#include "meta/MetaGame.h"
#include "offers/SpecialOfferController.h"
#include "platform/DeviceServices.h"
#include "player/MonotonicTimer.h"
#include "player/PaymentSystem.h"
#include "player/PurchaseManager.h"
#include "player/Reasons.h"
#include "player/VantrelPrefs.h"
#include "purchases/PurchaseService.h"
#include "quests/QuestsManager.h"
#include "scenes/SceneServices.h"
#include "time/Worker.h"
#include "videos/WatchAdsManager.h"
#include "widgets/KeyBoardPluginComponent.h"

namespace {

using enum WhiteboardPredefinedId;

constexpr std::int64_t hour = 3600, day = 24 * hour;

class RecordsTest : public Reported {
protected:
    GameStageOptions with(GameStageOptions game = {}) {
        game.gameServer = server.url();
        return Reported::with(std::move(game));
    }
    static void setTime(GameStage& stage, std::int64_t seconds) {
        stage.engine.clock.setUtc(seconds * 1000);
        stage.game().clock.onServerUTCRecieved(seconds * 1000);
        stage.set(LOYALTY_RESET_TIME, stage.game().clock.midnight(2));  // today's gift is taken
        stage.game().feature<GameEventsManager>()->checkEvents();
    }
    // What the analytics service has heard. The worker writes one line after the other.
    static std::string eventsLog(GameStage& stage) {
        stage.engine.worker.start([] {}).wait();
        return readTextFile(stage.engine.writable / "events.log").value_or("");
    }
};

TEST_F(RecordsTest, AWinStreakFromItsStartToItsEndWhichIsToldOnce) {
    constexpr std::int64_t begins = 1'798'437'600;  // 2026-12-28 at 6
    const std::string key = fmt::format("WS_Event_{}", begins);
    GameStage stage(Reported::with());  // no server sets its clock
    stage.set(CURRENT_LEVEL, 20);
    setTime(stage, begins + day);
    const Json start = told(stage, {{"event_name", "PROGRESS_START"}, {"keyid", key}});
    EXPECT_EQ(start["keyname"], "Win Streak Event");
    EXPECT_EQ(start["category_id"], "10");
    EXPECT_EQ(start["progress_type"], "3");
    EXPECT_EQ(start["is_time_depended"], 1);

    stage.game().levelMoments.won(PlayedLevel{});
    const Json step =
        told(stage, {{"event_name", "PROGRESS_FINISH"}, {"keyid", key}, {"progress_type", "6"}});
    EXPECT_EQ(step["last_check_point"], 1);
    EXPECT_EQ(step["state"], 1);
    const Json chest = told(stage, {{"event_name", "PRODUCT_MOVEMENTS"}, {"keyid", key}});
    EXPECT_EQ(chest["movement_source_type_name"], "Event");
    EXPECT_EQ(chest["product_action_id"], 8);
    EXPECT_EQ(chest["product_id"], "9");  // a rocket

    stage.game().SaveWhiteboardData();
    GameStage later(Reported::with({.player = stage.engine.writable}));
    setTime(later, begins + 20 * day);  // the next event is due
    const Json end = told(later, {{"event_name", "PROGRESS_FINISH"}, {"keyid", key}, {"progress_type", "4"}});
    EXPECT_EQ(end["last_check_point"], -1);
    setTime(later, begins + 21 * day);
    later.driver.wait(6);
    told(later, {{"event_name", "PROGRESS_FINISH"}, {"keyid", key}, {"progress_type", "4"}});
}

TEST_F(RecordsTest, ALeagueFromItsFirstPointToItsPrize) {
    const std::int64_t now = server.utcMilliseconds() / 1000;
    server.department<Calendar>()->add({Calendar::Kind::booster, now - hour, now + 48 * hour});
    GameStage stage(with());
    stage.set(LOYALTY_RESET_TIME, stage.game().clock.midnight(2));
    stage.set(CLUB_TUTORIAL_METAGAME, 1);
    stage.set(BOOSTER_ANNOUNCEMENT, 1);
    stage.set(CURRENT_LEVEL, 30);
    const Json about = {
        {"category_type", "LeaderBoard Event"}, {"keyid", fmt::format("LB_Event_{}", now - hour)}};
    const auto of = [&](const char* name, const char* progress) {
        Json wanted = about;
        wanted["event_name"] = name;
        wanted["progress_type"] = progress;
        return told(stage, wanted);
    };
    const Json seen = of("PROGRESS_START", "1");
    EXPECT_EQ(seen["league_group"], 0);
    EXPECT_EQ(seen["attribute_value5"], 5);
    EXPECT_EQ(seen["event_attribute12_name"], std::to_string(now + 48 * hour));

    stage.game().feature<GameEventsManager>()->addPoints(EventType::BOOSTER, 1'000'000);
    const Json placed = of("PROGRESS_START", "3");
    EXPECT_EQ(placed["league_group"], stage.valueOf(LB_LBID));
    EXPECT_NE(placed["league_group"], 0);

    const auto press = [&stage](std::string_view button) {
        stage.driver.waitFor(button, [&] { return stage.driver.pressable(button) != nullptr; });
        stage.driver.wait(0.5);
        stage.press(button);
    };
    press("Reward(Clone)/Panel/ButtonClose");  // the reward for the first points
    stage.driver.waitFor("his row", [&] { return stage.valueOf(BOOSTER_EVENT_LEADERBOARD_PLACE) == 1; });
    press("LeagueIntroducing(Clone)/Panel/ButtonClose");
    press("BoosterLeaderboardEvent(Clone)/Panel/Button");
    server.pushOn(60 * hour);
    setTime(stage, now + 60 * hour);
    stage.driver.wait(1);
    press("LeaderBoardButton");
    press("ButtonReward");
    const Json end = of("PROGRESS_FINISH", "4");
    EXPECT_EQ(end["player_score"], 1'000'000);
    EXPECT_EQ(end["player_competition_rank"], 1);
    EXPECT_EQ(end["league_group"], placed["league_group"]);
    const Json prize =
        told(stage, {{"event_name", "PRODUCT_MOVEMENTS"}, {"keyid", about["keyid"]}, {"product_id", "1"}});
    EXPECT_EQ(prize["movement_source_type_name"], "Event");
    EXPECT_EQ(prize["attribute_name2"], "29");
}

TEST_F(RecordsTest, AWonLevelTellsWhatItHasBroughtForTheClub) {
    struct Case {
        Calendar::Kind kind;
        EventType event;
        const char* product;
    };
    for (const Case& each : {Case{Calendar::Kind::clubChest, EventType::CLUB_EVENT, "15"},
             Case{Calendar::Kind::relics, EventType::RELIC_HUNTER, "16"}}) {
        const std::int64_t now = server.utcMilliseconds() / 1000;
        server.department<Calendar>()->add({each.kind, now - hour, now + 48 * hour});
        GameStage stage(with());
        for (const auto known : {CLUB_TUTORIAL_METAGAME, CLUB_TUTORIAL_JOIN_REWARD_RECIEVED,
                 CLUB_EVENT_ANNOUNCEMENT, RELIC_HUNTER_ANNOUNCEMENT})
            stage.set(known, 1);
        stage.set(LOYALTY_RESET_TIME, stage.game().clock.midnight(2));
        stage.set(CURRENT_LEVEL, 60);
        auto& clubs = *stage.game().feature<Clubs::Clubs>();
        stage.driver.waitFor("the server", [&] { return clubs.MyState().has_value(); });
        clubs.CreateClub({.icon = "RedCrab", .name = "Lemon Sailors"});
        const auto& events = *stage.game().feature<GameEventsManager>();
        stage.driver.waitFor("the event", [&] { return events.counts(each.event); });
        ASSERT_TRUE(stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular));
        LevelPlayer(stage.driver).win();
        const Json brought = told(stage, {{"product_id", each.product}, {"movement_source_type_id", 1}});
        EXPECT_EQ(brought["product_action_id"], 8);
        EXPECT_GT(brought["product_count"], 0);
        told(stage, {{"product_id", "1"}, {"package_id", brought["package_id"]}});  // the coins of the pack
        server.pushOn(100);
    }
}

// The player is at level 30 of the island. Levels of the cavern have numbers of their own.
TEST_F(RecordsTest, ALostLevelOfTheCavernIsToldAsOne) {
    constexpr std::int64_t friday = 1'800'600'000;  // 2027-01-22, when the cavern has just opened
    GameStage stage(Reported::with());
    for (const WhiteboardPredefinedId known : {CLUB_TUTORIAL_METAGAME, CHALLENGES_TUTORIAL_COMPLETE})
        stage.set(known, 1);
    stage.unlockBoosters();
    setTime(stage, friday);
    stage.set(CURRENT_LEVEL, 30);
    stage.set(VESPER_CAVERN_LEVEL_LOSSES_COUNTER, 4);
    const auto press = [&stage](std::string_view button) {
        stage.driver.waitFor(button, [&] { return stage.driver.pressable(button) != nullptr; });
        stage.driver.wait(0.5);
        stage.press(button);
    };
    press("ShowButton");
    press("MetaGameVesperCavern(Clone)/mainHolder/BottomRight/ButtonPlay");
    press("playPopupRegular(Clone)/Panel/popup/ButtonPlay");
    LevelPlayer(stage.driver).waitForBoard();
    static_cast<ILevelManager&>(stage.levelManager()).OnOutOfMoveTime();
    press("ButtonGiveUp");
    const Json end = told(stage, {{"event_name", "PROGRESS_FINISH"}, {"keyname", "Vesper Cavern Event"}});
    EXPECT_EQ(end["event_attribute12_value"], 5);

    const auto& event = stage.game().feature<GameEventsManager>()->getGameEvent(EventType::VESPER_CAVERN);
    std::istringstream lines(eventsLog(stage));
    std::vector<std::string> levels;
    for (std::string line; std::getline(lines, line);) {
        const Json told = Json::parse(line);
        if (!told.contains("campaign")) continue;
        levels.push_back(told["event"]);
        EXPECT_EQ(told["campaign"], "Vesper Cavern");
        EXPECT_EQ(told["level_name"], "0");
        EXPECT_EQ(told["item_id"], std::to_string(event.UniqueId()));
    }
    EXPECT_THAT(levels, testing::ElementsAre("level_start", "level_end"));
}

TEST_F(RecordsTest, WhoPlaysIsToldAtEachLoginAndASignInWhenItHappens) {
    GameStage stage(with());
    const Json login = told(stage, {{"event_name", "LOGIN"}});
    EXPECT_EQ(login["event_complex_map1"]["facebook"], "off");
    auto& services = stage.engine.scene.shared<DeviceServices>();
    auto& network = ScriptedNetwork::on(services);
    stage.game().ReloadGame();
    stage.driver.wait(1);
    services.facebookManager->Login();
    network.answerLogin();
    const Json signedIn = told(stage, {{"attribute_name1", "Facebook connection"}});
    EXPECT_EQ(signedIn["player_action_id"], 28);
    EXPECT_EQ(signedIn["attribute_value1"], 1);
    EXPECT_EQ(signedIn["session_id"], login["session_id"]);
    services.appleSignInManager = std::make_unique<AppleSignInManager>(stage.engine.writable, "");
    stage.game().ReloadGame();
    stage.driver.wait(1);
    for (const bool in : {true, false}) {
        services.appleSignInManager->SetLoginResult(in);
        told(stage, {{"attribute_name1", "Apple connection"}, {"attribute_value1", in ? 1 : 0}});
    }

    const auto away = [&stage](int milliseconds) {
        stage.engine.scene.tellPaused(true);
        stage.engine.clock.setUtc(stage.engine.clock.utcMilliseconds() + milliseconds);
        stage.engine.scene.tellPaused(false);
        stage.driver.wait(6);
    };
    const auto logins = [this] {
        return std::ranges::count_if(
            events(), [](const Json& event) { return event["event_name"] == "LOGIN"; });
    };
    away(290'000);
    EXPECT_EQ(logins(), 1);
    away(301'000);
    EXPECT_EQ(logins(), 2);

    stage.game().prefs.Set("fb_profile", R"({"id": "7", "first_name": "Mia", "gender": "female"})");
    GameStage next(with({.player = stage.engine.writable}));
    const Json profile = told(next, {{"event_name", "USER_PROFILE"}});
    EXPECT_EQ(profile["social_id"], "7");
    EXPECT_EQ(profile["first_name"], "Mia");
    EXPECT_EQ(profile["gender"], "2");
    EXPECT_EQ(profile["email"], "");
}

TEST_F(RecordsTest, ADownloadOfOffers) {
    const LoopbackServer content([](const LoopbackServer::Request& request) -> LoopbackServer::Reply {
        if (request.path.find("special_offer_version") != std::string::npos) return {.body = "4711"};
        if (request.path.find("special_offer.zip") == std::string::npos) return {.status = 404};
        const Bytes zip = *readFile(programFolder() / "content" / "special_offer.zip");
        return {.body = std::string(zip.begin(), zip.end())};
    });
    GameStage stage(with({.servers = {{"content", content.url("")}}}));
    EXPECT_EQ(told(stage, {{"player_action_id", 80}})["attribute_name2"], "4711");
    EXPECT_EQ(told(stage, {{"player_action_id", 81}})["attribute_name2"], "4711");
}

TEST_F(RecordsTest, AnOfferAndWhatIsBoughtOfItBelongTogether) {
    const TemporaryFolder folder;
    replaceFile(folder / "prices.json", R"({"products": {"sale_700103_3.99": {"price": 3.99}}})");
    GameStage stage(with({.wholeIsland = true, .localStore = folder / "prices.json"}));
    stage.driver.waitFor(
        "the store", [&] { return stage.game().feature<PurchaseService>()->IsInitialized(); });
    stage.driver.wait(1);
    stage.game().clock.onServerUTCRecieved(1'767'312'000'000);  // no event runs then
    const int offers = stage.game().assetManager.specialOffers.versionInUse();
    replaceFile(
        stage.engine.writable / "special_offer_version.txt", std::string("4711"));  // for the next start
    stage.set(LAST_COMPLETED_QUEST_ID, 310010);
    stage.driver.waitFor("the offer", [&] { return stage.shown("PersonalOffer(Clone)"); });
    stage.driver.wait(1);
    stage.press("PersonalOffer(Clone)/Panel/Slots/bg01/BtnG/bgG");
    const Json bought = told(stage, {{"event_name", "TRANSACTION_RESULT"}});
    EXPECT_EQ(bought["deposit_amount"], 3.99);
    EXPECT_EQ(bought["attribute_value6"], "sale_700103_3.99");
    EXPECT_EQ(bought["deposit_index"], 1);
    EXPECT_EQ(bought["attribute_name2"], std::to_string(offers));
    told(stage, {{"event_name", "SEND_TRANSACTION"}, {"offer_id", "700103"}});
    stage.driver.waitFor("its end", [&] { return !stage.shown("PersonalOffer(Clone)"); });
    for (const int action : {2, 1}) {  // 2: the offer was bought; 1: the popup was closed
        const Json seen = told(stage, {{"event_name", "BANK_WINDOW"}, {"action_id", action}});
        EXPECT_EQ(seen["trigger_type"], "3");
        EXPECT_EQ(seen["attribute_value2"], 1);  // it opened by itself
        EXPECT_EQ(seen["attribute_name4"], bought["attribute_name4"]);
        EXPECT_EQ(seen["attribute_name2"], bought["attribute_name2"]);
    }
}

// The player has ordered a pack as the shop showed it. Now another list holds.
TEST_F(RecordsTest, APlainPackIsToldByItsProductAndAsItArrives) {
    const TemporaryFolder folder;
    replaceFile(folder / "prices.json", R"({"products": {"bank_pack_1.99": {"price": 1.99}}})");
    GameStage stage(with({.localStore = folder / "prices.json"}));
    PurchaseService& purchases = *stage.game().feature<PurchaseService>();
    stage.driver.waitFor("the store", [&] { return purchases.IsInitialized(); });
    BankPrice shown("bank_pack_1.99", "");
    shown.AddReward(COINS, 700);
    shown.AddReward(PICKAXE_COUNT, 3);
    purchases.BuyProduct(shown);
    const Json pack = {{"offer_id", "bank_pack_1.99"}};
    const auto ofPack = [&](Json wanted) {
        wanted.update(pack);
        return told(stage, wanted);
    };
    ofPack({{"event_name", "SEND_TRANSACTION"}});
    const Json paid = ofPack({{"event_name", "TRANSACTION_RESULT"}});
    EXPECT_EQ(paid["attribute_value6"], "bank_pack_1.99");
    EXPECT_EQ(paid["receive_amount_1"], 700);
    std::map<std::string, int> arrived;
    for (const Json& event : events())
        if (says(event, {{"event_name", "PRODUCT_MOVEMENTS"}, {"offer_id", "bank_pack_1.99"}}))
            arrived[event["product_id"]] = event["product_count"];
    EXPECT_THAT(arrived, testing::ElementsAre(testing::Pair("1", 700), testing::Pair("7", 3)));
}

TEST_F(RecordsTest, WhatIsPressedInTheSettings) {
    std::vector<std::string> links;
    GameStage stage(with({.wholeIsland = true,
        .servers = {{"terms", "https://example.org/terms"}, {"help", "https://example.org/help"},
            {"support", "pip@example.org"}},
        .links = &links}));
    stage.press("ButtonSettings");
    stage.driver.wait(0.5);
    stage.press("BTNterms");
    const Json pressed = told(stage, {{"player_action_id", 28}});
    EXPECT_EQ(pressed["attribute_name1"], "Terms of use");
    EXPECT_EQ(pressed["attribute_name2"], "English");
    EXPECT_EQ(pressed["attribute_value1"], 1);  // the music is on
    stage.press("ButtonKnowlegeBase");
    EXPECT_TRUE(told(stage, {{"player_action_id", 30}})["attribute_name1"].is_null());
    stage.press("ButtonHelp");
    stage.driver.wait(0.5);
    stage.press("Support(Clone)/Panel/Kinds/Bug");
    stage.engine.scene.get<KeyBoardPluginComponent>()->setText("A crab");
    stage.press("Support(Clone)/Panel/ButtonPlay");
    told(stage, {{"player_action_id", 28}, {"attribute_name1", "Help and Support"}});
}

TEST_F(RecordsTest, GiftsVideosClubsAndLivesForGold) {
    GameStage stage(with({.localVideos = true}));
    Heart& game = stage.game();
    stage.set(CURRENT_LEVEL, 60);
    stage.set(LOYALTY_DAYS_COUNTER_IN_ROW_BACKOFFICE, 4);
    game.feature<LoyaltyManager>()->AddReward({.rewards = {{PICKAXE_COUNT, 2}}});
    const Json gift = told(stage, {{"movement_source_type_id", 8}});
    EXPECT_EQ(gift["movement_source_type_name"], "New Loyalty");
    EXPECT_EQ(gift["attribute_value2"], 5);
    EXPECT_EQ(gift["product_id"], "7");
    EXPECT_EQ(gift["product_count"], 2);

    stage.set(COINS, 5000);
    EXPECT_TRUE(game.feature<PurchaseManager>()->Purchase(PurchaseItem::REFILL_LIVES));
    const Json lives = told(stage, {{"movement_source_type_name", "Live purchase"}});
    EXPECT_EQ(lives["product_id"], "3");
    EXPECT_EQ(lives["payment_amount_1"], 5000 - stage.valueOf(COINS));

    game.feature<WatchAdsManager>()->PlayAdRewardLife([&] {
        game.purse.move({{LIVES, 1}}, {Reasons::videoWatched});
    });
    const Json watched = told(stage, {{"category_type", "Reward Video"}, {"progress_type", "5"}});
    EXPECT_EQ(told(stage, {{"movement_source_type_id", 4}})["keyid"], watched["keyid"]);

    game.purse.move({{QUEST_BONUS_LIVES_REWARD, 2}}, {Reasons::videoWatched});  // while all lives are full
    EXPECT_EQ(told(stage, {{"movement_source_type_id", 4}, {"product_count", 2}})["product_id"], "3");

    auto& clubs = *game.feature<Clubs::Clubs>();
    clubs.RequestMyState();
    stage.driver.waitFor("his state", [&] { return clubs.MyState().has_value(); });
    Clubs::Club crabs;
    crabs.name = "Crabs";
    crabs.icon = "RedCrab";
    clubs.CreateClub(crabs);
    const Json founded = told(stage, {{"log_source_id", "25"}, {"player_action_id", 1}});
    EXPECT_EQ(founded["clan_name"], "Crabs");
    EXPECT_EQ(founded["clan_role_id"], "2");
    EXPECT_EQ(founded["clan_leader_id"], std::to_string(clubs.MyId()));
}

TEST_F(RecordsTest, WhatAPlayerDoesInClubs) {
    using enum Clubs::MsgType;
    GameStage stage(with());
    stage.set(CURRENT_LEVEL, 60);
    auto& clubs = *stage.game().feature<Clubs::Clubs>();
    clubs.RequestMyState();
    stage.driver.waitFor("his state", [&] { return clubs.MyState().has_value(); });
    constexpr int beesOfWhomOneAsks = 5, crew = 1, member = ClubWorld::firstOfPeople;
    const auto giveLives = [&] {
        for (int from : {member, member + 1})
            server.department<ClubOffice>()->world().tell(clubs.MyId(), from, SentLife);
        clubs.RequestMyState();
        stage.driver.wait(1);
    };
    const auto changeClub = [&] {
        Clubs::Club club = *clubs.MyClub();
        club.name = "Crabs";
        club.minLevel = 70;
        clubs.UpdateClub(club);
    };
    const std::string own = std::to_string(clubs.MyId()), other = std::to_string(member);
    const struct {
        Clubs::ClubAction action;
        std::function<void()> act;
        Json says;
    } deeds[] = {
        {Clubs::ClubAction::OnLoginClub, [] {}, {{"clan_id", "-1"}, {"attribute_name3", "-1"}}},
        {Clubs::ClubAction::AskToJoinClub, [&] { clubs.AskJoinClub(beesOfWhomOneAsks); }, {{"clan_id", "5"}}},
        {Clubs::ClubAction::JoinClub, [&] { clubs.JoinClub(crew); },
            {{"clan_name", "Coconut Crew"}, {"clan_role_id", "0"}, {"attribute_name2", "Public"},
                {"attribute_name4", "We play every evening and help each other out."}}},
        {Clubs::ClubAction::Chat, [&] { clubs.SendChatMessage(Chat, "Hello"); },
            {{"attribute_name1", "Hello"}, {"attribute_name4", ""}, {"clan_leader_id", other}}},
        {Clubs::ClubAction::AskClubForLive, [&] { clubs.SendChatMessage(AskLife, ""); }, {}},
        {Clubs::ClubAction::SentLive,
            [&] {
                server.department<ClubOffice>()->world().say(member, AskLife, "");
                clubs.SendChatMessage(SentLife, other);
            },
            {{"player_target_id", other}}},
        {Clubs::ClubAction::ReciveLive,
            [&] {
                giveLives();
                clubs.AcceptLives(clubs.MyState()->messages);
            },
            {{"attribute_name1", "2"}}},
        {Clubs::ClubAction::LeaveClub, [&] { clubs.LeaveMyClub(); },
            {{"clan_id", "1"}, {"player_target_id", own}}},
        {Clubs::ClubAction::CreateClub, [&] { clubs.CreateClub({.name = "Clams"}); },
            {{"clan_role_id", "2"}}},
        {Clubs::ClubAction::ChangeClubName, changeClub,
            {{"attribute_name1", "Crabs"}, {"clan_name", "Clams"}}},
        {Clubs::ClubAction::ChangeClubMinLevel, [] {}, {{"clan_name", "Clams"}}},
        {Clubs::ClubAction::PromotedToElder,
            [&] {
                server.department<ClubOffice>()->world().join(
                    clubs.MyClub()->id, {.id = member + 2, .name = "Bo"}, true);
                clubs.ChangeClubRole(member + 2, Clubs::Roles::Elder);
            },
            {{"player_target_id", std::to_string(member + 2)}}},
    };
    for (const auto& [action, act, says] : deeds) {
        SCOPED_TRACE(static_cast<int>(action));
        act();
        const Json event =
            told(stage, {{"log_source_id", "25"}, {"player_action_id", static_cast<int>(action)}});
        for (const auto& [field, value] : says.items()) EXPECT_EQ(event[field], value) << field;
    }
}

// The analytics service hears the reason each time the player gets or spends money.
TEST_F(RecordsTest, EachWayOfMoneyHasAReasonOfItsOwn) {
    GameStage stage(with());
    Heart& game = stage.game();
    stage.set(COINS, 5000);
    stage.set(STARS, 5);
    stage.set(CHALLENGE_POINTS, 50);
    const int pickaxe = game.feature<PurchaseManager>()->getItemCost(PurchaseItem::PICKAXE);
    game.feature<PurchaseManager>()->Purchase(PurchaseItem::PICKAXE);
    game.feature<PaymentSystem>()->Pay(70, Reasons::look);
    game.purse.move({{COINS, 25}, {STARS, 1}}, {.why = Reasons::levelWon, .product = "1", .amount = 260});
    game.purse.move({{STARS, -2}}, {.why = Reasons::questStep, .of = "110030"});
    game.purse.move({{CHALLENGE_POINTS, -40}, {COINS, 9}}, {Reasons::challengePack});
    stage.driver.wait(0.2);
    std::istringstream lines(eventsLog(stage));
    std::vector<std::string> told;
    for (std::string line; std::getline(lines, line);)
        if (const Json event = Json::parse(line); event.contains("virtual_currency_name"))
            told.push_back(fmt::format("{}: {} {} {}", event["item_name"].get<std::string>(),
                event["event"] == "earn_virtual_currency" ? "earned" : "spent", event["value"].get<int>(),
                event["virtual_currency_name"].get<std::string>()));
    EXPECT_THAT(told, testing::ElementsAre(fmt::format("Product ID: PICKAXE_COUNT: spent {} Gold", pickaxe),
                          "Skin Pay: spent 70 Gold", "Level win: earned 260 Gold",
                          "Level win: earned 1 Stars", "Quest 110030: spent 2 Stars",
                          "Challenge pack booster: earned 9 Gold", "Shop: spent 40 Challenge Points"));
}

// The board itself reports how hard its tiles are, and what goes wrong on it.
TEST_F(RecordsTest, WhatABoardHasToTellArrives) {
    GameStage stage(with());
    stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
    ILevelManager& level = stage.levelManager();
    level.ReportHardEmitToEasy(12, 3);
    level.ReportNonFatal("Chibi Positioning", "no place in level 12");
    stage.driver.wait(0.2);
    const std::string events = eventsLog(stage);
    EXPECT_NE(events.find(R"("event":"HardEmitToEasy","LevelID":12,"ReplayCheck":3)"), events.npos);
    const std::string reports = readTextFile(stage.engine.writable / "crashes.log").value_or("");
    EXPECT_NE(reports.find("Chibi Positioning"), reports.npos);
    EXPECT_NE(reports.find("no place in level 12"), reports.npos);
}

TEST_F(RecordsTest, HowMuchOfASceneWasSkipped) {
    GameStage stage(with({.wholeIsland = true, .story = true}));
    watchScene(stage.driver);
    waitForQuests(stage.driver);
    stage.driver.wait(0.5);
    stage.driver.press(*stage.driver.need("110010").find("ButtonDoIt"));
    stage.driver.waitFor("its scene", [&] { return stage.island().IsPlayingQuest(); });
    watchScene(stage.driver);  // presses Skip
    const Json end = told(stage, {{"event_name", "PROGRESS_FINISH"}, {"keyid", "Quest_110010_1"}});
    EXPECT_EQ(end["attribute_value4"], 100) << "per cent";
}

// The back office numbers the looks of a thing from 1, and the game from 0.
TEST_F(RecordsTest, TheLookThatIsChosenInAScene) {
    GameStage stage(with({.wholeIsland = true, .story = true}));
    stage.game().feature<SceneServices>()->OnSkinSelected("Hut", 2);
    stage.game().feature<QuestsManager>()->OnQuestStepEnded(110010, 1);
    EXPECT_EQ(told(stage, {{"movement_source_type_name", "Art Selection"}})["attribute_value3"], 3);
}

// Each friend who gets something is reported on his own.
TEST_F(RecordsTest, GiftsToFriendsOnTheSocialNetwork) {
    GameStage stage(with());
    auto& services = stage.engine.scene.shared<DeviceServices>();
    ScriptedNetwork::on(services).loggedIn = true;
    stage.game().ReloadGame();
    stage.driver.wait(1);
    services.facebookManager->SendLife({"f1", "f9"});
    for (const char* to : {"77_f1", "77_f9"}) {
        const Json gift = told(stage, {{"movement_source_id", to}});
        EXPECT_EQ(gift["movement_source_type_name"], "Live gift");
        EXPECT_EQ(gift["product_action_id"], 5);
        EXPECT_EQ(gift["product_id"], "3");
    }
}

}  // namespace
