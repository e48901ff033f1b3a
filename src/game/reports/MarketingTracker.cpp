/*
 * Reports marketing events, such as reached levels and sessions, and brings them to the game
 * server through a queue that is kept in a file. The occasions call report, which notes the event
 * in the preferences and hands it to keep. keep numbers it, saves the queue and calls send.
 * Nothing goes out until startSending was called. Events leave the queue when a reply confirms
 * their numbers, or when the queue is full.
 */
#include "reports/MarketingTracker.h"

#include "Engine.h"
#include "base/Log.h"
#include "net/ServerConnect.h"
#include "player/BackOffice.h"
#include "player/MonotonicTimer.h"
#include "player/VantrelPrefs.h"
#include "player/ids/DeviceIds.h"
#include "time/Worker.h"

using enum WhiteboardPredefinedId;

using E = MarketingEvent;
// The name becomes part of the key in the preferences, so an event that is sent once would be sent
// again after a change of its name.
constexpr MarketingEvent E::Session_2{"Session_2", 18};
constexpr MarketingEvent E::Session_10{"Session_10", 12};
constexpr MarketingEvent E::Session_25{"Session_25", 13};
constexpr MarketingEvent E::Session_50{"Session_50", 11};
constexpr MarketingEvent E::Level_4{"Level_4", 5};
constexpr MarketingEvent E::Level_20{"Level_20", 14};
constexpr MarketingEvent E::Level_45{"Level_45", 20};
constexpr MarketingEvent E::Level_100{"Level_100", 17};
constexpr MarketingEvent E::Level_200{"Level_200", 15};
constexpr MarketingEvent E::WatchedAd{"WatchedAd", 16};
constexpr MarketingEvent E::ConnectFB{"ConnectFB", 24};
// The id -1 keeps this event out of the queue: report notes and logs it, then returns.
constexpr MarketingEvent E::Deposit{"Deposit", -1, false};
constexpr MarketingEvent E::FirstDeposit{"Become_depositor"};
constexpr MarketingEvent E::InitiatedCheckout{"Initiated_checkout", 23, false};
constexpr MarketingEvent E::D1_Retention{"D1_Retention"};
constexpr MarketingEvent E::D7_Retention{"D7_Retention"};
constexpr MarketingEvent E::D30_Retention{"D30_Retention"};
constexpr MarketingEvent E::Finish_Chapter_2{"Finish_Chapter_2", 1001};
constexpr MarketingEvent E::Finish_Area_3{"Finish_Area_3", 1002};
constexpr MarketingEvent E::Finish_Area_4{"Finish_Area_4", 1003};
constexpr MarketingEvent E::Place_crystals{"Place_crystals", 1004};
constexpr MarketingEvent E::Explore_area_4{"Explore_area_4", 1005};

namespace {

constexpr std::size_t mostEvents = 10'000;  // only the newest are kept
constexpr const char* file = "mbo.log";

// A marketing event that is reported when a number, such as that of the player's level, reaches `value`.
struct Reached {
    int value;
    const MarketingEvent& event;
};
constexpr Reached sessions[] = {
    {2, E::Session_2}, {10, E::Session_10}, {25, E::Session_25}, {50, E::Session_50}};
constexpr Reached levels[] = {
    {4, E::Level_4}, {20, E::Level_20}, {45, E::Level_45}, {100, E::Level_100}, {200, E::Level_200}};
// The number is one above that in the name: QUEST_AREA 4 reports Finish_Area_3.
constexpr Reached areas[] = {{3, E::Finish_Chapter_2}, {4, E::Finish_Area_3}, {5, E::Finish_Area_4}};
constexpr Reached days[] = {{1, E::D1_Retention}, {7, E::D7_Retention}, {30, E::D30_Retention}};

void reportReached(MarketingTracker& tracker, std::span<const Reached> rows, int value) {
    // Only an exact match counts: level 20 reports Level_20, level 21 nothing.
    const auto row = std::ranges::find(rows, value, &Reached::value);
    if (row != rows.end()) tracker.report(row->event);
}

}  // namespace

MarketingTracker::MarketingTracker(Program& program) : m_program(program) {
    // Without a server the queue stays empty, but report still notes and logs events.
    if (!program.server.hasServer()) return;
    if (const std::optional<std::string> text = readTextFile(program.engine.writable / file))
        m_events = Protocol::eventsFrom(*text);
    using namespace Protocol;
    program.server.onReply<ReplyReportEvents>(*this, [this](const ReplyReportEvents& reply) {
        if (!std::exchange(m_sending, false)) return;  // the server has answered twice
        // Events kept while the request was under way stay. With 1 to 7 in the queue, a reply for
        // 1 to 5 leaves 6 and 7, which send() below takes.
        const auto confirmed = std::erase_if(m_events, [&](const Any<MEvent>& event) {
            return event->idx >= reply.minIdx && event->idx <= reply.maxIdx;
        });
        if (confirmed == 0) return;  // otherwise the same events would be sent again for ever
        save();
        send();
    });
    // The events stay in the queue, and the next send() that gets through takes them along.
    program.server.onFailure<RequestReportEvents>(
        *this, [this](const RequestReportEvents&) { m_sending = false; });
}

void MarketingTracker::report(const MarketingEvent& event) {
    const std::string key = fmt::format("EVENT_{}", event.m_name);
    if (event.m_sendOnce && m_program.prefs.HasKey(key)) return;
    m_program.prefs.note(key, 1);
    m_program.engine.worker.start(m_program.prefs.saving());
    m_program.engine.crashes.logEvent(key);
    if (event.m_id == -1) return;
    Protocol::MEvent record;
    record.id = event.m_id;
    keep(std::move(record));
}

// ---- Occasions ----------------------------------------------------------------------------------

void MarketingTracker::ReportLogin(const std::string& advertisingId, const std::string& vendorID) {
    const Device& device = m_program.engine.device;
    // Must come before keep, which may call send, where the login request goes out.
    m_loginWaits = true;
    Protocol::MLoginEvent login;
    login.Locale = "en-US";
    login.PlatformId = Protocol::platformOf(device.system(), device.model());
    login.PlatformVersion = device.system();
    login.DeviceName = device.model();
    login.DeviceAdvertisingId = advertisingId;
    login.Idfv = vendorID;
    keep(std::move(login));
    if (!m_game) return;
    const Whiteboard& values = m_game->whiteboard;
    constexpr double day = 86400;
    const double since =
        (m_game->clock.getTotalSecondsNow() - static_cast<double>(values.valueOf(REG))) / day;
    // A day counts from half a day before to half a day after: 1.4 days since REG report
    // D1_Retention, 2 days report nothing.
    for (const Reached& each : days)
        if (values.HaveData(REG) && each.value - 0.5 < since && since < each.value + 0.5) report(each.event);
    reportReached(*this, sessions, values.valueOf(SESSION));
}

void MarketingTracker::ReportLevelUp() {
    // m_game must be set before this is called, as also for ReportAreaCompleted.
    reportReached(*this, levels, m_game->whiteboard.valueOf(CURRENT_LEVEL));
}
void MarketingTracker::ReportAreaCompleted() {
    reportReached(*this, areas, m_game->whiteboard.valueOf(QUEST_AREA));
}
void MarketingTracker::ReportPurchase() {
    report(E::Deposit);
    report(E::FirstDeposit);
}

// ---- For the game server ------------------------------------------------------------------------

template <class Event>
void MarketingTracker::keep(Event event) {
    if (!m_program.server.hasServer() || !m_game) return;
    // Takes the highest number in the queue plus one: after 4, 5 and 6 comes 7. Numbers in the
    // queue must differ, as replies confirm events by them.
    for (const auto& each : m_events) event.idx = std::max(event.idx, each->idx);
    ++event.idx;
    event.level = m_game->whiteboard.valueOf(CURRENT_LEVEL);
    event.boPlayerId = Utils::GetBOPlayerId(m_game->whiteboard);
    event.time = m_program.engine.clock.utcMilliseconds();
    m_events.emplace_back(std::move(event));
    if (m_events.size() > mostEvents) m_events.erase(m_events.begin());
    save();
    send();
}

void MarketingTracker::save() const {
    // The task takes its own path and list, so m_events can change before the file is written.
    m_program.engine.worker.start([path = m_program.engine.writable / file, events = m_events] {
        replaceFile(path, bytesOf(Protocol::textOf(events)), Flush::bySystem);
    });
}

void MarketingTracker::startSending() {
    // The first call sends what has gathered; later calls do nothing.
    if (!std::exchange(m_sends, true)) send();
}

void MarketingTracker::send() {
    if (!m_sends || !m_program.server.hasServer()) return;
    // Goes out ahead of the events, and also while a request is under way or the queue is empty.
    if (std::exchange(m_loginWaits, false)) {
        Protocol::RequestReportLogin login;
        login.AppVersion = m_program.engine.device.appVersion();
        m_program.server.sendRequest(std::move(login));
    }
    // A second request at the same time would repeat the events of the first. What comes meanwhile
    // waits for a later send().
    if (m_sending || m_events.empty() || !m_program.engine.device.online()) return;
    m_sending = true;
    Protocol::RequestReportEvents request;
    // The queue keeps its events until they are confirmed, so a failed request loses none.
    request.events = m_events;
    m_program.server.sendRequest(std::move(request));
}
