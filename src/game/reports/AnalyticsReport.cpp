/*
 * Ties the running game to a set of reporters and passes on logins, levels, clicks, popups and
 * purchases. begin connects the listeners for each new game, while the reporters and the
 * advertising id stay for the whole run. The login waits for the device's answer; registration,
 * profile and whatever m_levels has left over follow it in that order. A return from a long pause
 * asks the device again and reports another login. Level starts and ends go to the crash log and,
 * with the campaign's name and level number, to the analytics events.
 */
#include "reports/AnalyticsReport.h"

#include "Engine.h"
#include "IslandMoments.h"
#include "base/Log.h"
#include "content/ShownPopups.h"
#include "events/GameEventsManager.h"
#include "platform/DeviceServices.h"
#include "platform/PressedButtons.h"
#include "player/BackOffice.h"
#include "player/ids/ChallengeIds.h"
#include "player/ids/LeagueIds.h"
#include "popups/PopupID.h"
#include "quests/QuestsManager.h"
#include "reports/ABTest.h"
#include "reports/BOClient.h"
#include "reports/EventReports.h"
#include "reports/LevelReports.h"
#include "reports/MarketingTracker.h"
#include "reports/MovementReports.h"
#include "reports/QuestReports.h"
#include "reports/SessionReports.h"
#include "reports/ShopReports.h"
#include "saved_games/WhiteboardMirror.h"
#include "start/Registration.h"
#include "videos/WatchAdsManager.h"

using enum WhiteboardPredefinedId;

namespace {

// Picked by the number of a LevelReason, so the texts must stand in the order of that enum, and a
// new reason needs a text here.
constexpr std::string_view levelReasons[] = {"Intro", "User", "Retry", "Quest", "Events"};
// How the analytics service names levels.
struct Campaign {
    CoreGameType type;
    std::string_view name;
    // The whiteboard entry that holds the player's level number in this campaign. tellLevel sends
    // its value as level_name.
    WhiteboardPredefinedId number;
    // Without an event, tellLevel sends a fixed item_id instead of the event's id.
    std::optional<EventType> event;
};
// Regular must stay first: tellLevel falls back to campaigns[0] for a level type that has no row.
constexpr Campaign campaigns[] = {
    {CoreGameType::Regular, "Regular", CURRENT_LEVEL, std::nullopt},
    {CoreGameType::Legendary, "Legendary", CURRENT_LEVEL_LEGENDARY_ARENA, EventType::LEGENDARY_ARENA},
    {CoreGameType::VesperCavern, "Vesper Cavern", VESPER_CAVERN_PROGRESS_COUNTER, EventType::VESPER_CAVERN},
};

bool isAndroid(const Device& device) {
    using enum Protocol::PlatformId;
    // Amazon devices count as Android here. The answer decides whether the advertising id goes to
    // the mirror as a GAID.
    const Protocol::PlatformId platform = Protocol::platformOf(device.system(), device.model());
    return platform == Android || platform == Amazon;
}

constexpr std::int64_t newSessionAfter = 300'000;  // milliseconds away from the game

}  // namespace

AnalyticsReport::AnalyticsReport(Program& program)
    : m_program(program),
      m_experiments(std::make_unique<ABTest>(program)),
      m_reports(std::make_unique<BOReports>(program, *m_experiments)),
      m_marketing(std::make_unique<MarketingTracker>(program)),
      m_levels(std::make_unique<LevelReports>(*m_reports, program)),
      m_movements(std::make_unique<MovementReports>(*m_reports, *m_levels)),
      m_quests(std::make_unique<QuestReports>(*m_reports, *m_movements)),
      m_shop(std::make_unique<ShopReports>(*m_reports)),
      m_events(std::make_unique<EventReports>(*m_reports, *m_levels)),
      m_session(std::make_unique<SessionReports>(*m_reports)) {}
// Stands here and not in the header, because deleting through unique_ptr needs the full types, and
// the header only declares them.
AnalyticsReport::~AnalyticsReport() = default;

// Runs once more after a reload, with the same reporters. The login at the end is skipped if an
// earlier game of this run has already got the device's answer.
void AnalyticsReport::begin(Heart& game) {
    m_experiments->begin(game);
    m_reports->enter(game);
    m_marketing->begin(game);
    m_session->begin(game);
    m_levels->begin(game);
    m_movements->begin(game);
    m_quests->begin(game);
    m_shop->begin(game);
    m_events->begin(game);
    m_levels->leave();  // the reload may have interrupted a level
    m_reports->client().appPauseHandler.connect(this, &AnalyticsReport::onApplicationPause);
    listenToLevels();
    tellMarketing(game);
    tellAnalytics(game);
    listenToCopies(game);
    waitForConsent(game);
    if (!m_advertisingId) login();
}

// ---- Sessions -----------------------------------------------------------------------------------

// The back office and marketing get nothing before the player has agreed to the terms. When he has, the first
// screen gets its buttons, and sending starts. A player who is signed in everywhere isn't asked and never
// sees that screen. For him, sending starts on the island.
void AnalyticsReport::waitForConsent(Heart& game) {
    // Steps are compared by their exact name. ReportPlayerProgress listens to the same event and
    // hands all steps to analytics; here only this one counts.
    game.progressMade.connect(*this, [this](std::string_view step, std::string_view) {
        if (step == "ShowSplashButtons") startSending();
    });
    game.islandMoments.shown.connect(this, &AnalyticsReport::startSending);
}

// Both signals can come in the same game. For the client a second call changes nothing, since it
// only sets a flag.
void AnalyticsReport::startSending() {
    m_reports->client().startSending();
    m_marketing->startSending();
}

// Reports the login as soon as the device has told its advertising id. That happens once in a run. If the
// game ends before the device has answered, the next game asks again.
void AnalyticsReport::login() {
    const DeviceServices& services = m_program.engine.scene.shared<DeviceServices>();
    // login can run again in a later game if the device hasn't answered yet. m_launchTold keeps
    // the same launch from being reported twice, and it is set only if a notification did launch
    // the game.
    const std::optional<int> notification = services.notifications->launchedBy();
    if (notification && !std::exchange(m_launchTold, true))
        m_session->ReportLaunchFromLocalNotification(*notification);
    // Requests from two games may both be answered. The first answer fills m_advertisingId, and
    // the check drops the second, so there is one login.
    askForAdvertisingId([this](const AdvertisingId& id) {
        if (!m_advertisingId) AdvertisingIdentifierCallback(id);
    });
}

// `then` is always called later, even if the device answers at once. If the player has forbidden on his
// device to be tracked, the id is empty.
void AnalyticsReport::askForAdvertisingId(std::function<void(const AdvertisingId&)> then) {
    const auto answer = [this, life = lifeToken(), then = std::move(then)](AdvertisingId id) {
        // The device may answer after this service is gone. The token tells so before any member
        // is touched.
        if (!life.alive()) return;
        if (!id.trackingEnabled) id.id.clear();
        m_program.engine.tweens.call(
            0, [then, id] { then(id); }, &game());
    };
    m_program.engine.scene.shared<DeviceServices>().requestAdvertisingId(answer);
}

// Brings the first login of the run to everyone who needs it. The order matters: the login comes
// before the registration, the first gold and the profile, and the leftover of the levels comes
// last.
void AnalyticsReport::AdvertisingIdentifierCallback(const AdvertisingId& answer) {
    const Device& device = m_program.engine.device;
    logInfo("DeviceModel:{} \nOperatingSystem:{} \nSystemLanguage:{} \nAdvertisingId:{} \nTrackingEnabled:{} "
            "\nError:{}",
        device.model(), device.system(), enumName(device.language()), answer.id, answer.trackingEnabled,
        answer.error);
    // An empty id is stored as well. The optional then holds "", which still counts as answered,
    // so a player who forbids tracking doesn't cause a new login with each game.
    m_advertisingId = answer.id;
    auto* mirror = game().feature<WhiteboardMirror>();
    // The mirror is a feature that may be absent, and an empty id must not replace one that it
    // has.
    if (mirror && !answer.id.empty() && isAndroid(device)) mirror->SetGAID(answer.id);
    m_session->ReportLogin(answer.id, m_vendorID);
    if (game().feature<Registration>()->isNew()) {
        m_session->ReportRegistration();
        m_movements->ReportFirstGold();
    }
    // The argument is the player id of a copy that was given up, as in listenToCopies. Here there
    // is none.
    m_session->ReportUserProfile("");
    m_marketing->ReportLogin(answer.id, m_vendorID);
    m_program.engine.crashes.setKey("AdvertisingId", answer.id);
    m_levels->reportLeftover();
}

// Measures how long the player was away and starts a new session if it was long enough. With a
// pause at 1'000'000 and a return at 1'300'000 the difference is exactly 300'000, which is still
// the old session; one millisecond more makes a new one.
void AnalyticsReport::onApplicationPause(bool pauseStatus) {
    const std::int64_t now = m_program.engine.clock.utcMilliseconds();
    m_program.engine.crashes.log(fmt::format("Application pause: pauseStatus = {}", pauseStatus));
    // Takes the start of the pause and clears it. A return without a known pause uses now, so the
    // time away is 0 and no login follows.
    const std::int64_t since = std::exchange(m_pauseStartTime, std::nullopt).value_or(now);
    if (pauseStatus) {
        m_pauseStartTime = now;
        return;
    }
    // The experiments are asked for after each return, however short the pause was.
    m_experiments->ReloadConfiguration();
    // Without an answer from the device the first login is still to come, and a second one here
    // would overtake it.
    if (!m_advertisingId || now - since <= newSessionAfter) return;
    askForAdvertisingId([this](const AdvertisingId& answer) {  // he may have forbidden tracking meanwhile
        m_advertisingId = answer.id;
        m_program.engine.crashes.setKey("AdvertisingId", answer.id);
        m_session->ReportLogin(answer.id, m_vendorID);
        m_marketing->ReportLogin(answer.id, m_vendorID);
    });
}

// ---- For others than the back office ------------------------------------------------------------

void AnalyticsReport::listenToLevels() {
    m_levels->OnStart.connect(*this, [this](LevelReason reason) {
        m_program.engine.crashes.log(
            fmt::format("Level start - LevelName: {}, Reason: {}, LevelNumber {}", m_reports->m_lastLevelName,
                levelReasons[static_cast<std::size_t>(reason)], game().whiteboard.valueOf(CURRENT_LEVEL)));
        // An intro leaves only the line in the crash log and no level_start event.
        if (reason != LevelReason::Intro) tellLevel("level_start", {});
    });
    m_levels->OnFinish.connect(*this, [this](LevelReports::FinishReason reason) {
        using enum LevelReports::FinishReason;
        // Whatever is neither success nor failure is told as "Abort". The word itself is sent
        // under the key "success".
        const std::string how = reason == Success ? "Success" : reason == Failure ? "Failure" : "Abort";
        m_program.engine.crashes.log("Level finish - Reason: " + how);
        tellLevel("level_end", {{"success", how}});
        if (reason == Success) m_marketing->ReportLevelUp();
    });
}

// Puts campaign, level number and item id in front of the caller's parameters. A won Legendary
// level gives campaign "Legendary", the value of CURRENT_LEVEL_LEGENDARY_ARENA, the id of the
// running event, and then success "Success".
void AnalyticsReport::tellLevel(std::string_view event, std::vector<CrashReports::Parameter> more) {
    const auto* known = std::ranges::find(campaigns, m_levels->type(), &Campaign::type);
    const Campaign& campaign = known == std::end(campaigns) ? campaigns[0] : *known;
    // Used only for campaigns that have an event, so a regular level doesn't touch it.
    const auto* events = game().feature<GameEventsManager>();
    more.insert(more.begin(),
        {{"campaign", std::string(campaign.name)},
            {"level_name", std::to_string(game().whiteboard.valueOf(campaign.number))},
            {"item_id", campaign.event ? std::to_string(events->getGameEvent(*campaign.event).UniqueId())
                                       : std::string("777777")}});
    m_program.engine.crashes.logEvent(event, more);
}

void AnalyticsReport::tellMarketing(Heart& game) {
    game.engine.scene.shared<DeviceServices>().facebookManager->OnLogin.connect(
        *this, [this](const std::string&) { m_marketing->report(MarketingEvent::ConnectFB); });
    PurchaseService& purchases = *game.feature<PurchaseService>();
    purchases.OnCheckout.connect(
        *this, [this](const BankPrice&) { m_marketing->report(MarketingEvent::InitiatedCheckout); });
    purchases.OnTransaction.connect(
        *this, [this](const PurchaseService::Transaction&) { m_marketing->ReportPurchase(); });
    game.feature<WatchAdsManager>()->OnWatched.connect(
        *this, [this] { m_marketing->report(MarketingEvent::WatchedAd); });
    // Any change of this value counts as a completed area; the old and the new value aren't
    // compared.
    game.whiteboard.GetData(QUEST_AREA)
        ->OnValueChange.connect(*this,
            [this](WhiteboardData&, const WhiteBoardEventArgs&) { m_marketing->ReportAreaCompleted(); });
    // A game may come without quests, unlike the purchases and ads above, which are used without a
    // check.
    if (auto* quests = game.feature<QuestsManager>())
        quests->OnQuestEnded.connect(*this, [this](int quest) {
            constexpr int crystalsPlaced = 340120, areaExplored = 410010;
            if (quest == crystalsPlaced) m_marketing->report(MarketingEvent::Place_crystals);
            if (quest == areaExplored) m_marketing->report(MarketingEvent::Explore_area_4);
        });
}

void AnalyticsReport::tellAnalytics(Heart& game) {
    game.progressMade.connect(this, &AnalyticsReport::ReportPlayerProgress);
    Scene& scene = game.engine.scene;  // the scene outlives the game
    // begin comes again with each game while the scene stays. A second connection would report
    // each click and popup twice.
    scene.shared<PressedButtons>().OnPressed.connectOnce(this, &AnalyticsReport::buttonPressed);
    scene.shared<ShownPopups>().OnShown.connectOnce(this, &AnalyticsReport::popupShown);
    game.popups.OnAutoOpen.connectOnce(this, &AnalyticsReport::popupOpensByItself);
}

// The name of the step becomes the name of the event. "Msg" is added only if there is something to
// say, so an event without details has no empty parameter.
void AnalyticsReport::ReportPlayerProgress(std::string_view step, std::string_view which) {
    std::vector<CrashReports::Parameter> told;
    if (!which.empty()) told.push_back({"Msg", std::string(which)});
    m_program.engine.crashes.logEvent(step, told);
}

void AnalyticsReport::buttonPressed(const std::string& path) {
    ReportPlayerProgress("ButtonClick", path);
    const auto& facebook = *m_program.engine.scene.shared<DeviceServices>().facebookManager;
    // Only the end of the path is compared, so the button counts wherever it hangs. A player who
    // is logged in already isn't reported, since his click can't be meant to connect.
    if (path.ends_with("/FacbookBtn") && !facebook.IsLoggedIn())
        m_session->ReportPlayerSettings("Connect to FB");
}
void AnalyticsReport::popupShown(std::string_view key) { ReportPlayerProgress("OpenPopup", key); }
void AnalyticsReport::popupOpensByItself(PopupID id) { ReportPlayerProgress("CreatingPopup", enumName(id)); }

// Reports what happens when another copy replaces the player's state. A running level is left then. If the
// copy that he gives up has another player id, that id is reported, too.
void AnalyticsReport::listenToCopies(Heart& game) {
    auto* mirror = game.feature<WhiteboardMirror>();
    if (!mirror) return;
    mirror->OnReplace.connect(*this, [this](Whiteboard&) { m_levels->leave(); });
    mirror->OnDecided.connect(*this, [this](const Whiteboard& kept, const Whiteboard& dropped) {
        // Both copies are compared by their back office id. With the same id on both sides nothing
        // is reported.
        const std::string other = Utils::GetBOPlayerId(dropped);
        if (other != Utils::GetBOPlayerId(kept)) m_session->ReportUserProfile(other);
    });
}
