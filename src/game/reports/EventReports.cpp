#include "reports/EventReports.h"

#include "cavern/VesperCavernEventController.h"
#include "challenges/ChallengesManager.h"
#include "club_events/FlowersGenerator.h"
#include "events/GameEventsManager.h"
#include "player/ids/ChallengeIds.h"
#include "player/ids/EventIds.h"
#include "reports/LevelReports.h"
#include "sea/VesperSeaController.h"

using enum WhiteboardPredefinedId;

namespace {

BOReports::Values nameOf(const GameEvent& event) {
    using enum BOField;
    return {{category_id, event.type == EventType::VESPER_CAVERN ? "17" : "10"}, {category_type, "Event"},
        {keyid, BOReports::EventKeyId(event)}, {keyname, BOReports::EventKeyName(event.type)}};
}

}  // namespace

void EventReports::begin(Heart& game) {
    if (auto* challenges = game.feature<ChallengesManager>()) {
        challenges->OnStarted.connect(*this, [this](const ChallengesManager::Challenge& challenge) {
            ReportProgressChallengeEvent(challenge.description, "PROGRESS_START", 0, 0);
        });
        challenges->OnFinished.connect(*this, [this](const ChallengesManager::Challenge& challenge, int done,
                                                  ChallengesManager::ChallengeFinish how) {
            ReportProgressChallengeEvent(
                challenge.description, "PROGRESS_FINISH", done, static_cast<int>(how));
        });
    }
    if (auto* cavern = game.feature<VesperCavernEventController>()) {
        cavern->OnFirstEntered.connect(*this, [this](const GameEvent& event) { ReportInCavern(event, 60); });
        cavern->OnAnnounced.connect(*this, [this](const GameEvent& event) { ReportInCavern(event, 61); });
        cavern->OnRewarded.connect(this, &EventReports::ReportProductMovementVesperCavernReward);
    }
    auto* events = game.feature<GameEventsManager>();
    if (!events) return;
    events->OnNewEvent.connect(this, &EventReports::begun);
    events->OnPlaced.connect(
        *this, [this](const GameEvent& event) { m_leaderboards.ReportProgressStartLBEvent(event, true); });
    events->OnValueChanged.connect(*this, [this](const GameEvent& event) {
        if (event.row().report.isCheckpoint(event.getCurrentValue()))
            ReportProgressFinishEvent(event, event.getCurrentValue());
    });
    events->OnChestComplete.connect(*this, [this](const GameEvent& event, const Chest& chest) {
        if (event.row().report.opensChests) ReportProductMovementEvent(event, chest);
    });
    events->OnRewarded.connect(*this, [this](const GameEvent& event, int place, const Chest& reward) {
        m_leaderboards.ReportProgressFinishLBEvent(event, place);
        if (event.type == EventType::SEASHELL)
            ReportProductMovementSeaShellReward(event, reward);
        else
            ReportProductMovementEvent(event, reward);
    });
    if (auto* flowers = game.feature<FlowersGenerator>())
        flowers->OnRefilled.connect(*this, [this, events](int awake, ActionId action) {
            ReportProductMovementEventFlowers(events->getGameEvent(EventType::FLOWER), awake, action);
        });
    events->OnEventComplete.connect(*this, [this](const GameEvent& event) {
        if (event.type == EventType::VESPER_CAVERN) ReportVesperCavernFinishEvent(event);
        if (event.type == EventType::VESPER_SEA) ReportVesperSeaFinishEvent(event, true);
    });
    events->OnFoundFinished.connect(this, &EventReports::FoundFinishedLocalEvent);
    if (auto* sea = game.feature<VesperSeaController>())
        sea->OnRewarded.connect(this, &EventReports::ReportProductMovementVesperSeaReward);
}

void EventReports::begun(const GameEvent& event) {
    using Report = EventRow::Report;
    const Report& how = event.row().report;
    if (how.begins == Report::never) return;
    if (how.begins == Report::withList) return m_leaderboards.ReportProgressStartLBEvent(event, how.begun);
    const bool inCavern = how.begins == Report::inCavern;
    BOBaseEvent start(inCavern ? BOKind::BOProgressStartVCEvent : BOKind::BOProgressStartEvent);
    if (!inCavern) start.set(is_time_depended, 1);
    start.set(progress_type, "3");
    m_reports.report(std::move(start), nameOf(event));
}

// Reports that the player has reached a checkpoint of an event or, if `lastCheckpoint` is -1, that the event
// has ended.
void EventReports::ReportProgressFinishEvent(const GameEvent& event, int lastCheckpoint) {
    BOBaseEvent finish(BOKind::BOProgressFinishEvent);
    finish.set(nameOf(event));
    m_reports.report(std::move(finish),
        {{is_time_depended, 1}, {state, event.type == EventType::HAPPY_HOUR ? 5 : 1},
            {last_check_point, lastCheckpoint}, {progress_type, lastCheckpoint == -1 ? "4" : "6"},
            {attribute_name1, BOReports::LevelKeyId(m_reports.m_lastLevelName, m_reports.IsLegendary)},
            {attribute_name2, std::to_string(game().whiteboard.valueOf(CURRENT_LEVEL))}});
}

// Reports that an event has ended, once for each of its runs. That the run is reported is noted and
// saved first.
void EventReports::FoundFinishedLocalEvent(const GameEvent& event) {
    const WhiteboardPredefinedId told = event.row().report.ended;
    const int run = event.GetStartTimeEvent();
    if (told == NONE || game().whiteboard.valueOf(told) == run) return;
    game().whiteboard.GetData(told)->SetValue(run);
    game().SaveWhiteboardData();
    if (event.type != EventType::VESPER_SEA) return ReportProgressFinishEvent(event, -1);
    constexpr int lastStop = 21;
    ReportVesperSeaFinishEvent(event, game().whiteboard.valueOf(VESPER_SEA_PROGRESS_COUNTER) >= lastStop);
}

void EventReports::ReportVesperSeaFinishEvent(const GameEvent& event, bool reached) {
    BOBaseEvent finish(BOKind::BOProgressFinishVesperSeaEvent);
    finish.set(state, reached ? 1 : 2);
    m_reports.report(std::move(finish), nameOf(event));
}

void EventReports::ReportProductMovementVesperSeaReward(const Chest& chest, int number) {
    for (const auto& [good, amount] : chest.rewards)
        m_reports.report(BOBaseEvent(BOKind::BOProductMovementVesperSea),
            {{movement_source_id,
                 fmt::format("VesperSea_{}", game().whiteboard.valueOf(LAST_VESPER_SEA_EVENT_START))},
                {movement_source_type_id, static_cast<int>(MovementSource::Event)},
                {movement_source_type_name, "Event"}, {product_action_id, static_cast<int>(ActionId::Reward)},
                {product_id, BOReports::WbIdToProductId(good)}, {product_count, amount},
                {attribute_value6, std::to_string(number)}});
}

void EventReports::ReportProgressChallengeEvent(
    const std::string& goal, std::string_view name, int done, int how) {
    BOBaseEvent event(BOKind::BOProgressChallenge);
    event.set({{event_name, name}, {progress_type, how == 0 ? "3" : "4"}, {state, how}});
    m_reports.report(std::move(event),
        {{category_id, "12"}, {category_type, "Challenge"},
            {keyid, BOReports::CurrentChallengeKeyId(game().whiteboard)}, {keyname, "Challenge"},
            {event_attribute20_name, goal}, {event_attribute20_value, done},
            {payment_product_id_13, BOProduct::ChallengePoints}});
}

void EventReports::ReportVesperCavernFinishEvent(const GameEvent& event) {
    const Whiteboard& values = game().whiteboard;
    BOBaseEvent finish(BOKind::BOProgressFinishVCEvent);
    finish.set(nameOf(event));
    m_reports.report(std::move(finish),
        {{progress_type, "4"}, {secondary_level, values.valueOf(VESPER_CAVERN_PROGRESS_COUNTER)},
            {resource_amount_17, values.valueOf(LANTERNS)}});
}

// Reports that the player has entered the cavern for the first time, or has seen its announcement.
void EventReports::ReportInCavern(const GameEvent& event, int action) {
    m_reports.report(BOBaseEvent(BOKind::BOProgressFirstEnterSceneEvent),
        {{player_action_id, action}, {attribute_name1, BOReports::EventKeyId(event)},
            {attribute_name2, BOReports::EventKeyName(event.type)}});
}

void EventReports::ReportProductMovementVesperCavernReward(const GameEvent& event, const Chest& chest) {
    const std::string key = BOReports::EventKeyId(event);
    const int pillar = game().feature<VesperCavernEventController>()->getCurrentLevelMileStone();
    for (const auto& [good, amount] : chest.rewards)
        m_reports.report(BOBaseEvent(BOKind::BOProductMovementVesperCavern),
            {{movement_source_id, key}, {movement_source_type_id, 17}, {movement_source_type_name, "17"},
                {product_action_id, static_cast<int>(ActionId::Reward)}, {product_count, amount},
                {product_id, BOReports::WbIdToProductId(good)}, {keyid, key}, {attribute_value5, 1},
                {attribute_value6, std::to_string(pillar)},
                {resource_amount_17, game().whiteboard.valueOf(LANTERNS)}});
}

void EventReports::ReportProductMovementEvent(const GameEvent& event, const Chest& chest) {
    const std::string key = BOReports::EventKeyId(event);
    for (const auto& [good, amount] : chest.rewards) {
        BOBaseEvent moved(BOKind::BOProductMovementEvent);
        moved.set(m_levels.armedBoosters());
        m_reports.report(std::move(moved),
            {{movement_source_id, key}, {movement_source_type_id, static_cast<int>(MovementSource::Event)},
                {movement_source_type_name, "Event"}, {product_action_id, static_cast<int>(ActionId::Reward)},
                {product_count, amount}, {product_id, BOReports::WbIdToProductId(good)}, {keyid, key},
                {attribute_name1, BOReports::LevelKeyId(m_reports.m_lastLevelName, m_reports.IsLegendary)},
                {attribute_name2, std::to_string(game().whiteboard.valueOf(CURRENT_LEVEL) - 1)},
                {level_version, m_reports.levelVersion()}});
    }
}

// Reports the rewards of the seashell event. The back office expects them under the name of the voyage over
// the sea.
void EventReports::ReportProductMovementSeaShellReward(const GameEvent& event, const Chest& chest) {
    for (const auto& [good, amount] : chest.rewards) {
        BOBaseEvent moved(BOKind::BOProductMovementVesperSea);
        m_reports.report(std::move(moved),
            {{movement_source_id, fmt::format("VesperSea_{}", event.GetStartTimeEvent())},
                {movement_source_type_id, static_cast<int>(MovementSource::Event)},
                {movement_source_type_name, "Event"}, {product_action_id, static_cast<int>(ActionId::Reward)},
                {product_count, amount}, {product_id, BOReports::WbIdToProductId(good)}});
    }
}

// Reports that the flowers were refilled. `flowers` is how many were still awake before that.
void EventReports::ReportProductMovementEventFlowers(const GameEvent& event, int flowers, ActionId action) {
    const std::string key = BOReports::EventKeyId(event);
    BOBaseEvent moved(BOKind::BOProductMovementEvent);
    moved.set(m_levels.armedBoosters());
    m_reports.report(std::move(moved),
        {{movement_source_id, key}, {movement_source_type_id, static_cast<int>(MovementSource::Event)},
            {movement_source_type_name, "Event"}, {product_action_id, static_cast<int>(action)},
            {product_count, flowers}, {product_id, BOProduct::Flowers}, {keyid, key},
            {attribute_name2, std::to_string(game().whiteboard.valueOf(CURRENT_LEVEL))},
            {level_version, m_reports.levelVersion()}, {resource_amount_11, flowers}});
}
