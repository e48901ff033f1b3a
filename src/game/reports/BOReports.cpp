/*
 * Builds the records for the back office and hands them to the client that sends them. Every
 * record goes through report, which adds the experiment group, then the common fields, then the
 * caller's own values. The common fields rest on state kept between records: the time and order of
 * the last one, and a running number stored in the preferences. The constructor sets up the client
 * and the first session; begin then loads what depends on the game's content. The other methods
 * work out single values for callers, such as a segment, a product or a key.
 */
#include "reports/BOReports.h"

#include "Engine.h"
#include "base/Log.h"
#include "content/AssetManager.h"
#include "content/BalanceData.h"
#include "content/BankPrice.h"
#include "content/SpecialOffer.h"
#include "data/Digest.h"
#include "events/GameEventsManager.h"
#include "net/protocol/ReportRecords.h"
#include "player/BackOffice.h"
#include "player/Good.h"
#include "player/MonotonicTimer.h"
#include "player/VantrelPrefs.h"
#include "player/ids/BoosterIds.h"
#include "player/ids/ChallengeIds.h"
#include "player/ids/ClubIds.h"
#include "player/ids/DeviceIds.h"
#include "player/ids/LeagueIds.h"
#include "player/ids/ShopIds.h"
#include "reports/ABTest.h"
#include "reports/BOClient.h"

using enum WhiteboardPredefinedId;

namespace {

constexpr const char* SEQUENTIAL_REPORT_ID = "SEQUENTIAL_REPORT_ID";
constexpr int UNDEFINED_SEGMENT_ID = 999;

// Searched from the front, so the order is free. Numbers may be missing: 8, 9 and 15 have no name
// here and come out as "unknown".
constexpr std::pair<int, const char*> sourceNames[] = {{1, "Game levels"}, {2, "Quests"},
    {3, "Art Selection"}, {4, "Reward Video"}, {5, "Live purchase"}, {6, "Art selection change"},
    {7, "Live gift"}, {10, "Event"}, {11, "Chapter reward"}, {12, "Version update"},
    {13, "Complete tutorial"}, {14, "First time player gets Gold"}, {16, "Challenge Reward"}};

}  // namespace

BOReports::BOReports(Program& program, const ABTest& experiments)
    : m_program(program), m_experiments(experiments) {
    SceneObject& object = program.engine.scene.create("BOClient");
    // m_client is set just once, here, so the client's object has to outlast a reload of the
    // scene.
    object.surviveReload();
    m_client = object.add<BOClient>();
    m_client->Init(program.engine, program.prefs);
    // Goes on from the number stored by the last run. With nothing stored it starts at 1, and as
    // FillBaseEvent raises it before use, the first record then has 2.
    m_number = program.prefs.Get(SEQUENTIAL_REPORT_ID, 1);
    startSession();
}

// Without a server it stops early: the catalogue stays empty, so storeProduct finds nothing, and
// the level version stays null.
void BOReports::begin(Heart& game) {
    m_segments.reset();  // the balance may have been replaced by a newer one
    if (!m_client->hasServer()) return;
    readLevelVersion();
    // The version was read just above for levels already on the device; a finished download can
    // change it, so it is read again then.
    game.assetManager.levels.OnDownloadEnd.connectOnce(this, &BOReports::readLevelVersion);
    readProducts();
    game.assetManager.specialOffers.OnDone.connectOnce(this, &BOReports::readProducts);
}

// Called when the game begins, and again when the special offers are there, since a newer pack of them may
// still be downloading.
void BOReports::readProducts() {
    AssetManager& assets = m_program.assetManager;
    const auto bank =
        balanceFrom<std::vector<BankPrice>>(assets.GetDynamicTextAsset("Assets/Bundles/BalanceBank.json"));
    // A table that can't be read counts as an empty one. Entries are added or replaced but not
    // removed, so running this twice does no harm.
    for (const BankPrice& each : bank.value_or(std::vector<BankPrice>()))
        m_allProducts[each.reportedId()] = each.id;
    if (!assets.specialOffers.IsDone()) return;
    // Comes after the bank, so an offer replaces a bank price that has the same back office id.
    for (const SpecialOffer& each : assets.specialOffersBalance())
        m_allProducts[each.backOfficeID] = each.purchaseServiceID;
}

// The map compares with std::less<>, so the view is looked up without making a string. The pointer
// stays valid as entries are added, but a later readProducts may change the text behind it.
const std::string* BOReports::storeProduct(std::string_view offerBackOfficeID) const {
    const auto found = m_allProducts.find(offerBackOfficeID);
    return found == m_allProducts.end() ? nullptr : &found->second;
}

// ---- What all records tell ----------------------------------------------------------------------

void BOReports::report(BOBaseEvent event, const Values& values) {
    // This call puts the player into a group, so it is needed even without a server.
    const std::string_view group = m_experiments.ToBOReport();
    // Leaving here uses up no running number, as that is raised in FillBaseEvent.
    if (!m_client || !m_client->hasServer()) return;
    event.set(BOField::ab_test_group_id, fmt::format("{}|{}", m_experiments.MyExperiment(), group));
    FillBaseEvent(event);
    // Comes last, so a caller can override a common field. If a value is refused here, the running
    // number is already spent and the sequence has a gap.
    event.set(values);
    m_client->processReport(event);
}

void BOReports::FillBaseEvent(BOBaseEvent& event) {
    using enum BOField;
    const Engine& engine = m_program.engine;
    const std::int64_t now = engine.clock.utcMilliseconds();
    // Has to come before m_lastEventTime is overwritten, since it compares with the previous
    // record.
    checkClock(now);
    // Tells apart records of the same millisecond: three of them get 0, 1 and 2, and the next
    // millisecond starts at 0 again. It needs the old m_lastEventTime, so it stays above the next
    // line.
    m_lastEventOrder = now == m_lastEventTime ? m_lastEventOrder + 1 : 0;
    m_lastEventTime = now;
    m_program.prefs.note(SEQUENTIAL_REPORT_ID, ++m_number);
    // event_ts is in UTC and client_ts is the same moment in local time. clan_id is a text field,
    // hence the string, which is "-1" for a player without a club.
    event.set({{event_ts, now}, {event_order, m_lastEventOrder}, {session_id, m_sessionId},
        {network_id, networkId()}, {is_offline_action, !engine.device.online()},
        {client_ts, engine.clock.toLocal(now)}, {game_version, engine.device.appVersion()},
        {clan_id, std::to_string(clubId())}, {event_attribute15_value, m_number}});
    const Whiteboard& values = game().whiteboard;
    event.set({{player_id, Utils::GetBOPlayerId(values)}, {resource_amount_1, values.valueOf(COINS)},
        {resource_amount_2, values.valueOf(STARS)}, {resource_amount_3, values.valueOf(LIVES)},
        {main_level, values.valueOf(CURRENT_LEVEL)},
        {resource8_id, std::to_string(values.valueOf(FLOWER_EVENT_POINTS))},
        {resource_amount_11, values.valueOf(FLOWERS)},
        {resource_amount_13, values.valueOf(CHALLENGE_POINTS)}});
}

// Notices a clock that was set back; equal times are fine. The caller then stores the earlier
// time, so one jump from 5000 to 4000 is reported once and not again for a record at 4001.
void BOReports::checkClock(std::int64_t now) {
    if (now >= m_lastEventTime) return;
    const std::string text =
        fmt::format("Wrong DateTime: unix_time {}, after unix_time {}", now, m_lastEventTime);
    logError("{}", text);
    m_program.engine.crashes.log(text);
    m_program.engine.crashes.reportException("Invalid timestamp");
}

void BOReports::startSession() { m_sessionId = Guid::random().text(); }
void BOReports::SetPopupOpen(SceneObject& popup) {
    m_popup = popup;
    m_popupSessionID = Guid::random().text();
}
// Without an open popup each call makes a new id, so a caller that wants the same id in several
// records has to keep it. This is not the login session in m_sessionId.
std::string BOReports::getSessionID() const { return m_popup ? m_popupSessionID : Guid::random().text(); }

// ---- Of the player and the game -----------------------------------------------------------------

int BOReports::clubId() const { return static_cast<int>(m_program.prefs.Get("CLUB_ID", -1)); }

int BOReports::networkId() const {
    const Device& device = m_program.engine.device;
    switch (Protocol::platformOf(device.system(), device.model())) {
    case Protocol::PlatformId::iOS: return 7;
    case Protocol::PlatformId::Android: return 8;
    case Protocol::PlatformId::Amazon: return 12;
    default: return 0;
    }
}

// Takes the first row of the table that fits, so the order of rows matters where their ranges
// overlap. Missing deposit data and no fitting row both give 999.
int BOReports::getBOSegmentGroupID() const {
    const Whiteboard& values = game().whiteboard;
    if (!values.HaveData(DEPOSITS_AMOUNT)) return UNDEFINED_SEGMENT_ID;
    // Read once and kept until begin drops it. If reading fails, the default data is kept just the
    // same, and the file isn't tried again before that.
    if (!m_segments)
        m_segments = balanceFrom<SegmentBallanceData>(
            game().assetManager.GetDynamicTextAsset("Assets/Bundles/BOSegments.json"))
                         .value_or(SegmentBallanceData());
    const auto within = [](auto low, auto value, auto high) { return low <= value && value <= high; };
    constexpr int day = 86400;
    // Counts full days: 86399 seconds after registration is still day 0, 100000 seconds is day 1.
    const int days = (game().clock.getTotalSecondsNow() - values.valueOf(REG)) / day;
    const bool depositor = values.valueOf(DEPOSITS_AMOUNT) != 0;
    // The cast keeps the fraction: 4990 becomes 4.99, where whole numbers would give 4.
    const float average = static_cast<float>(values.valueOf(LAST_5_AVG_DEPOSIT)) / 1000;
    for (const BOSegment& each : m_segments->BOSegments) {
        // Equal flags mean the row is for the other sort of player: a depositor skips rows with
        // nonDepositor set, and a non-depositor skips rows without it.
        if (each.nonDepositor == depositor ||
            !within(each.daysFromRegistrationMin, days, each.daysFromRegistrationMax))
            continue;
        // Depositors are judged by the days since their last deposit and by their average, others
        // by their level. Both ends of a range belong to it.
        const bool fits = depositor
                              ? within(each.lastDepositDaysAgoMin, values.valueOf(LAST_DEPOSIT_DAYS_AGO),
                                    each.lastDepositDaysAgoMax) &&
                                    within(each.lastMedian5DepositsMin, average, each.lastMedian5DepositsMax)
                              : within(each.minLevel, values.valueOf(CURRENT_LEVEL), each.maxLevel);
        if (fits) return each.segmentID;
    }
    return UNDEFINED_SEGMENT_ID;
}

Json BOReports::getCurrentEventsList() const {
    Json all = Json::array();
    const auto* events = game().feature<GameEventsManager>();
    // Without the events feature the result is an empty array, not null.
    for (const GameEvent* each : events ? events->getActiveEvents() : std::vector<GameEvent*>())
        all.push_back(EventKeyId(*each));
    return all;
}

void BOReports::readLevelVersion() {
    const int version = m_program.assetManager.levels.ReadVersionInWritableDirectory();
    // A negative number means that there is no version. 0 is a valid one and becomes "0".
    m_levelVersion = version < 0 ? Json() : Json(std::to_string(version));
}

// ---- Names --------------------------------------------------------------------------------------

std::string BOReports::WbIdToProductId(WhiteboardPredefinedId id) {
    // Falls back to the name of the enum value, so a good without a product number can still be
    // told apart in reports.
    const std::string_view product = goodOf(id).product;
    return std::string(product.empty() ? enumName(id) : product);
}

// The key of the present challenge in reports. It contains the time when the challenge began.
std::string BOReports::CurrentChallengeKeyId(const Whiteboard& values) {
    return fmt::format(
        "Challenge_{}_{}", values.valueOf(CHALLENGE_CURRENT_ID), values.valueOf(CHALLENGE_START_TIME));
}

std::string BOReports::EventKeyId(const GameEvent& event) {
    // The start time keeps two runs of the same event apart. Nothing is put between the parts, so
    // any separator has to be part of keyId.
    return fmt::format("{}{}", event.row().report.keyId, event.GetStartTimeEvent());
}

std::string BOReports::EventKeyName(EventType type) { return std::string(rowOf(type).report.name); }

std::string BOReports::LevelKeyId(std::string_view levelName, bool legendary) {
    return fmt::format("{}_{}", legendary ? "Legendary level" : "Regular level", levelName);
}

std::string BOReports::movementSourceTypeNameById(int source) {
    // Compares by the first of each pair. A number that isn't listed is logged, but the record can
    // still be made.
    const auto* found = std::ranges::find(sourceNames, source, &std::pair<int, const char*>::first);
    if (found != std::end(sourceNames)) return found->second;
    logError("goods from {} have a source without a name", source);
    return "unknown";
}
