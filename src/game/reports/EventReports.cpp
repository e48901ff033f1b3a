#include "reports/EventReports.h"

#include "IslandMoments.h"
#include "clubs/Clubs.h"
#include "events/GameEventsManager.h"
#include "quests/QuestsManager.h"
#include "reports/LevelReports.h"
#include "reports/Standings.h"

using enum WhiteboardPredefinedId;

namespace {

enum class Told { event, leaderboard, cavern };

// What differs in how live events are told.
struct ToldEvent {
    EventType type;
    Told as = Told::event;
    bool begun = true;                  // else the player isn't among others yet
    WhiteboardPredefinedId end = NONE;  // of those that run by his own clock: the run whose end was told last
    bool (*isCheckpoint)(int reached) = [](int) { return false; };
    bool opensChests = false;  // on the way
};
constexpr ToldEvent toldEvents[] = {
    {.type = EventType::INFINITE_LIVES,
        .end = BOREPORTED_ILIVES,
        .isCheckpoint = [](int wins) { return wins > 0 && wins <= 12 && wins % 3 == 0; },
        .opensChests = true},
    {.type = EventType::WIN_STREAK,
        .end = BOREPORTED_WSTREAK,
        .isCheckpoint = [](int wins) { return wins > 0; },
        .opensChests = true},
    {.type = EventType::INFINITE_LIVES_20_MARKS,
        .end = BOREPORTED_ILIVES20,
        .isCheckpoint = [](int wins) { return wins == 2 || wins == 5 || wins == 10 || wins == 20; },
        .opensChests = true},
    {.type = EventType::VESPER_SEA, .end = BOREPORTED_VESPER_SEA},
    {.type = EventType::HAPPY_HOUR, .end = BOREPORTED_HAPPY_HOUR},
    {.type = EventType::VESPER_CAVERN, .as = Told::cavern, .end = BOREPORTED_VESPER_CAVERN},
    {.type = EventType::BOOSTER, .as = Told::leaderboard, .begun = false},
    {.type = EventType::RAINBOW, .as = Told::leaderboard, .begun = false},
    {.type = EventType::LEGENDARY_ARENA, .as = Told::leaderboard, .begun = false},
    {.type = EventType::SEASHELL, .as = Told::leaderboard, .begun = false},
    {.type = EventType::CLUB_EVENT, .as = Told::leaderboard},
    {.type = EventType::RELIC_HUNTER, .as = Told::leaderboard},
    {.type = EventType::FLOWER, .as = Told::leaderboard},
};
const ToldEvent* rowFor(EventType type) {
    const auto* row = std::ranges::find(toldEvents, type, &ToldEvent::type);
    return row == std::end(toldEvents) ? nullptr : row;
}

}  // namespace

void EventReports::begin(Heart& game) {
    auto* events = game.feature<GameEventsManager>();
    if (!events) return;
    events->OnNewEvent.connect(*this, [this](const GameEvent& event) {
        if (const ToldEvent* row = rowFor(event.type)) ReportProgressStart(event, row->begun);
    });
    events->OnPlaced.connect(*this, [this](const GameEvent& event) { ReportProgressStart(event, true); });
    events->OnValueChanged.connect(*this, [this](const GameEvent& event) {
        const ToldEvent* row = rowFor(event.type);
        if (row && row->isCheckpoint(event.getCurrentValue()))
            ReportProgressFinishEvent(event, event.UniqueId(), event.getCurrentValue());
    });
    events->OnChestComplete.connect(*this, [this](const GameEvent& event, const Chest& chest) {
        if (const ToldEvent* row = rowFor(event.type); row && row->opensChests)
            ReportProductMovementEvent(event, chest);
    });
    events->OnEventComplete.connect(*this, [this](const GameEvent& event) {
        if (event.type != EventType::VESPER_CAVERN) return;
        const Whiteboard& values = this->game().whiteboard;
        m_reports.report(BOKind::BOProgressFinishVCEvent,
            {{category_id, "17"}, {category_type, "Event"},
                {keyid, BOReports::EventKeyId(event.type, event.UniqueId())},
                {keyname, BOReports::EventKeyName(event.type)}, {progress_type, "4"},
                {secondary_level, values.valueOf(VESPER_CAVERN_PROGRESS_COUNTER)},
                {resource_amount_17, values.valueOf(LANTERNS)}});
    });
    events->OnRewarded.connect(*this, [this](const GameEvent& event, int place, const Chest& reward) {
        ReportProgressFinishLBEvent(event, place);
        ReportProductMovementEvent(event, reward);
    });
    events->OnEventFinish.connect(*this, [this](const GameEvent&) { FoundFinishedLocalEvents(); });
    game.islandMoments.shown.connect(*this, [this](int) { FoundFinishedLocalEvents(); });
}

// ---- Begun and ended -------------------------------------------------------------------------------------------------

void EventReports::ReportProgressStart(const GameEvent& event, bool started) {
    const Told as = rowFor(event.type)->as;
    const BOKind kinds[] = {
        BOKind::BOProgressStartEvent, BOKind::BOProgressStartLBEvent, BOKind::BOProgressStartVCEvent};
    const char* const categories[] = {"10", "8", "17"};
    BOBaseEvent start(kinds[static_cast<std::size_t>(as)]);
    start.set({{category_id, categories[static_cast<std::size_t>(as)]},
        {category_type, as == Told::leaderboard ? "LeaderBoard Event" : "Event"},
        {keyid, BOReports::EventKeyId(event.type, event.UniqueId())},
        {keyname, BOReports::EventKeyName(event.type)}, {progress_type, started ? "3" : "1"}});
    if (as != Told::cavern) start.set(is_time_depended, 1);
    BOReports::Values values;
    if (as == Told::leaderboard) {
        values = leaderboardOf(event, started);
        values.push_back({attribute_value5, 5});
        if (event.type == EventType::LEGENDARY_ARENA) {
            const auto* quests = game().feature<QuestsManager>();
            values.push_back({event_attribute12_value,
                (quests && quests->NoMoreQuests() ? 2 : 0) + (game().levels.NoMoreLevels() ? 1 : 0)});
            values.push_back({event_attribute14_name, "pass as much levels and collect gold"});
        }
        if (event.type == EventType::RELIC_HUNTER || event.type == EventType::FLOWER ||
            event.type == EventType::SEASHELL)
            values.push_back({resource8_id, std::to_string(event.getGoalValue())});
    }
    m_reports.report(std::move(start), values);
}

// A checkpoint, or -1 at the end.
void EventReports::ReportProgressFinishEvent(const GameEvent& event, int id, int lastCheckpoint) {
    const bool over = lastCheckpoint == -1;
    m_reports.report(BOKind::BOProgressFinishEvent,
        {{category_id, event.type == EventType::VESPER_CAVERN ? "17" : "10"}, {is_time_depended, 1},
            {category_type, "Event"}, {keyid, BOReports::EventKeyId(event.type, id)},
            {keyname, BOReports::EventKeyName(event.type)},
            {state, event.type == EventType::HAPPY_HOUR ? 5 : 1}, {last_check_point, lastCheckpoint},
            {progress_type, over ? "4" : "6"},
            {attribute_name1, BOReports::LevelKeyId(m_reports.m_lastLevelName, m_reports.IsLegendary)},
            {attribute_name2, std::to_string(game().whiteboard.valueOf(CURRENT_LEVEL))}});
}

// Each run's end is told once, also when it was over before the program was started.
void EventReports::FoundFinishedLocalEvents() {
    const auto& events = *game().feature<GameEventsManager>();
    for (const ToldEvent& row : toldEvents) {
        if (row.end == NONE) continue;
        const GameEvent& event = events.getGameEvent(row.type);
        const int run = event.GetStartTimeEvent();
        if (run <= 0 || event.isInProcess() || event.secondsToFinish() > 0) continue;
        if (game().whiteboard.valueOf(row.end) == run) continue;
        game().whiteboard.GetData(row.end)->SetValue(run);
        if (row.type != EventType::VESPER_SEA) {
            ReportProgressFinishEvent(event, run, -1);
            continue;
        }
        constexpr int lastStop = 21;
        m_reports.report(BOKind::BOProgressFinishVesperSeaEvent,
            {{category_id, "10"}, {category_type, "Event"}, {keyid, BOReports::EventKeyId(row.type, run)},
                {keyname, BOReports::EventKeyName(row.type)},
                {state, game().whiteboard.valueOf(VESPER_SEA_PROGRESS_COUNTER) < lastStop ? 2 : 1}});
    }
}

void EventReports::ReportProductMovementEvent(const GameEvent& event, const Chest& chest) {
    const std::string key = BOReports::EventKeyId(event.type, event.UniqueId());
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

// ---- Among others ----------------------------------------------------------------------------------------------------

BOReports::Values EventReports::leaderboardOf(const GameEvent& event, bool placed) const {
    const Whiteboard& values = game().whiteboard;
    int list = 0, tier = 0, inLeague = 0;
    switch (event.type) {
    case EventType::BOOSTER:
    case EventType::RAINBOW:
        list = placed ? values.valueOf(LB_LBID) : 0;
        tier = values.valueOf(LB_TIER);
        inLeague = values.valueOf(LB_LEAGUE);
        break;
    case EventType::LEGENDARY_ARENA: list = placed ? values.valueOf(LB_LBID1) : 0; break;
    case EventType::SEASHELL: list = m_reports.clubId(); break;
    default: break;
    }
    return {{tournament_event_id, event.UniqueId()}, {league_group, list}, {attribute_value1, tier},
        {league, std::to_string(inLeague)},
        {event_attribute11_name, std::to_string(event.GetStartTimeEvent())},
        {event_attribute12_name, std::to_string(event.getEventFinishTime())},
        {secondary_level, values.valueOf(CURRENT_LEVEL_LEGENDARY_ARENA)}};
}

void EventReports::ReportProgressFinishLBEvent(const GameEvent& event, int place) {
    BOBaseEvent finish(BOKind::BOProgressFinishLBEvent);
    finish.set({{category_id, "8"}, {is_time_depended, 1}, {category_type, "LeaderBoard Event"},
        {keyid, BOReports::EventKeyId(event.type, event.UniqueId())},
        {keyname, BOReports::EventKeyName(event.type)}, {state, 1}, {progress_type, "4"},
        {attribute_name1, BOReports::LevelKeyId(m_reports.m_lastLevelName, m_reports.IsLegendary)},
        {attribute_name2, std::to_string(game().whiteboard.valueOf(CURRENT_LEVEL))},
        {player_score, event.getCurrentValue()}, {player_competition_rank, place}});
    finish.set(leaderboardOf(event, true));
    m_reports.report(std::move(finish), clubsOf(event));
}

BOReports::Values EventReports::clubsOf(const GameEvent& event) const {
    const auto* clubs = game().feature<Clubs::Clubs>();
    BOReports::Values told;
    const bool againstClubs = event.type == EventType::RELIC_HUNTER || event.type == EventType::FLOWER;
    if (againstClubs || event.type == EventType::CLUB_EVENT)
        told.push_back({league_group, clubs && clubs->MyLb ? clubs->MyLb->id : -1});
    if (againstClubs) told.push_back({resource8_id, std::to_string(event.getGoalValue())});
    if (!clubs) return told;

    // The player's club, and the four best of the others.
    const auto tellClubs = [&told](const Standings& standings, int mine) {
        constexpr std::pair<BOField, BOField> rivals[] = {{event_attribute16_name, event_attribute16_value},
            {event_attribute17_name, event_attribute17_value},
            {event_attribute18_name, event_attribute18_value},
            {event_attribute19_name, event_attribute19_value}};
        const auto* rival = std::begin(rivals);
        for (const Standings::Row& each : standings.rows()) {
            if (each.id == mine || rival == std::end(rivals)) continue;
            told.push_back({rival->first, std::to_string(each.id)});
            told.push_back({rival++->second, each.score});
        }
        told.push_back({event_attribute11_value, standings.scoreOf(mine)});
        told.push_back({event_attribute13_value, standings.rankOf(mine)});
    };
    if (event.type == EventType::CLUB_EVENT && clubs->MyLb) {
        int keys = 0;
        for (const auto& each : clubs->MyLb->players) keys += each.keys;
        told.push_back({event_attribute11_value, keys});
    }
    if (event.type == EventType::RELIC_HUNTER && clubs->MyCVCLb) {
        const auto& rewards = game().feature<GameEventsManager>()->balance().relicHunterRewardData;
        const auto points = [&rewards](const auto& each) {
            int sum = 0;
            for (std::size_t i = 0; i < each.relics.size(); ++i)
                sum += each.relics[i] * rewards.getRelicPoints(static_cast<ScoreRelic>(i));
            return sum;
        };
        tellClubs(Standings(clubs->MyCVCLb->clubs, points), clubs->MyCVCLb->clubId);
        const Standings players(clubs->MyCVCLb->players, points);
        if (players.placeOf(clubs->MyId()) > 0) {
            told.push_back({player_score, players.scoreOf(clubs->MyId())});
            told.push_back({player_competition_rank, players.rankOf(clubs->MyId())});
        }
    }
    if (event.type == EventType::FLOWER && clubs->MyFlowerCVCLb)
        tellClubs(Standings(clubs->MyFlowerCVCLb->clubs, [](const auto& club) { return club.flowerPoints; }),
            clubs->MyFlowerCVCLb->clubId);
    if (event.type == EventType::SEASHELL && clubs->MySeashellCVCLb) {
        const auto& board = *clubs->MySeashellCVCLb;
        const Standings standings(board.clubs, [](const auto& club) { return club.seashells; });
        const auto me = std::ranges::find(board.players, clubs->MyId(), &Clubs::SeashellPlayer::id);
        told.insert(told.end(),
            {{event_complex_map1, standings.asTexts()},
                {event_attribute13_value, standings.placeOf(m_reports.clubId())},
                {event_attribute11_value, standings.scoreOf(m_reports.clubId())},
                {rank_among_clan,
                    me == board.players.end() ? 0 : static_cast<int>(me - board.players.begin()) + 1}});
    }
    return told;
}
