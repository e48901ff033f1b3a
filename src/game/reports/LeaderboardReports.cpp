#include "reports/LeaderboardReports.h"

#include "club_events/Rivals.h"
#include "clubs/Clubs.h"
#include "events/GameEventsManager.h"
#include "player/ids/LeagueIds.h"
#include "quests/QuestsManager.h"
#include "reports/Standings.h"

using enum WhiteboardPredefinedId;
using enum EventType;

void LeaderboardReports::ReportProgressStartLBEvent(const GameEvent& event, bool started) {
    BOBaseEvent start(BOKind::BOProgressStartLBEvent);
    tellRun(start, event, started);
    start.set({{progress_type, started ? "3" : "1"}, {attribute_value5, 5}});
    if (event.type == LEGENDARY_ARENA) {
        const auto* quests = game().feature<QuestsManager>();
        const int whyThere =
            (quests && quests->NoMoreQuests() ? 2 : 0) + (game().levels.NoMoreLevels() ? 1 : 0);
        start.set({{event_attribute12_value, whyThere},
            {event_attribute14_name, "pass as much levels and collect gold"}});
    }
    const bool ofClubs = event.type == RELIC_HUNTER || event.type == FLOWER || event.type == SEASHELL;
    m_reports.report(
        std::move(start), ofClubs ? BOReports::Values{{resource8_id, std::to_string(event.getGoalValue())}}
                                  : BOReports::Values());
}

void LeaderboardReports::ReportProgressFinishLBEvent(const GameEvent& event, int place) {
    BOBaseEvent finish(BOKind::BOProgressFinishLBEvent);
    tellRun(finish, event, true);
    finish.set({{state, 1}, {progress_type, "4"},
        {attribute_name1, BOReports::LevelKeyId(m_reports.m_lastLevelName, m_reports.IsLegendary)},
        {attribute_name2, std::to_string(game().whiteboard.valueOf(CURRENT_LEVEL))},
        {player_score, event.getCurrentValue()}, {player_competition_rank, place > 0 ? place : -1}});
    tellClubs(finish, event);
    const bool againstClubs = event.type == RELIC_HUNTER || event.type == FLOWER;
    m_reports.report(std::move(finish),
        againstClubs ? BOReports::Values{{resource8_id, std::to_string(event.getGoalValue())}}
                     : BOReports::Values());
}

// Fills in which run of the event is reported and, if the player is `placed`, in which list he stands.
void LeaderboardReports::tellRun(BOBaseEvent& about, const GameEvent& event, bool placed) const {
    const Whiteboard& values = game().whiteboard;
    about.set({{category_id, "8"}, {category_type, "LeaderBoard Event"}, {is_time_depended, 1},
        {keyid, BOReports::EventKeyId(event)}, {keyname, BOReports::EventKeyName(event.type)},
        {tournament_event_id, event.GetStartTimeEvent()},
        {event_attribute11_name, std::to_string(event.GetStartTimeEvent())},
        {event_attribute12_name, std::to_string(event.getEventFinishTime())}, {league, "0"},
        {secondary_level, values.valueOf(CURRENT_LEVEL_LEGENDARY_ARENA)}});
    if (event.type == BOOSTER || event.type == RAINBOW)
        about.set(
            {{league, std::to_string(values.valueOf(LB_LEAGUE))}, {attribute_value1, values.valueOf(LB_TIER)},
                {league_group, placed ? values.valueOf(LB_LBID) : 0}});
    if (event.type == LEGENDARY_ARENA) about.set(league_group, placed ? values.valueOf(LB_LBID1) : 0);
    if (event.type == SEASHELL) about.set(league_group, m_reports.clubId());
}

// ---- Clubs --------------------------------------------------------------------------------------

void LeaderboardReports::tellClubs(BOBaseEvent& finish, const GameEvent& event) const {
    const auto* clubs = game().feature<Clubs::Clubs>();
    if (event.type == CLUB_EVENT || event.type == RELIC_HUNTER || event.type == FLOWER)
        finish.set(league_group, clubs && clubs->MyLb ? clubs->MyLb->id : -1);
    if (!clubs) return;
    if (event.type == CLUB_EVENT && clubs->MyLb) {
        int keys = 0;
        for (const auto& player : clubs->MyLb->players) keys += player.keys;
        finish.set(event_attribute11_value, keys);
    }
    if (event.type == RELIC_HUNTER && clubs->MyCVCLb) tellRelics(finish);
    if (event.type == FLOWER && clubs->MyFlowerCVCLb)
        tellRivals(finish,
            Standings(clubs->MyFlowerCVCLb->clubs, [](const auto& club) { return club.flowerPoints; }),
            clubs->MyFlowerCVCLb->clubId);
    if (event.type == SEASHELL && clubs->MySeashellCVCLb) tellSeashells(finish);
}

// Fills in the player's club, and the four best of the others.
void LeaderboardReports::tellRivals(BOBaseEvent& finish, const Standings& clubs, int mine) {
    constexpr std::pair<BOField, BOField> rivals[] = {{event_attribute16_name, event_attribute16_value},
        {event_attribute17_name, event_attribute17_value}, {event_attribute18_name, event_attribute18_value},
        {event_attribute19_name, event_attribute19_value}};
    const auto* rival = std::begin(rivals);
    for (const Standings::Row& each : clubs.rows()) {
        if (each.id == mine) continue;
        if (rival == std::end(rivals)) break;
        finish.set({{rival->first, std::to_string(each.id)}, {rival->second, each.score}});
        ++rival;
    }
    finish.set(
        {{event_attribute11_value, clubs.scoreOf(mine)}, {event_attribute13_value, clubs.rankOf(mine)}});
}

// Fills in the relics of the clubs. If the player is in his club's list, his score and rank there replace
// those that the game has counted itself.
void LeaderboardReports::tellRelics(BOBaseEvent& finish) const {
    const auto& clubs = *game().feature<Clubs::Clubs>();
    const EventsBallanceData& balance = game().feature<GameEventsManager>()->balance();
    const auto points = [&balance](const auto& each) { return calculateRelicPoints(each.relics, balance); };
    tellRivals(finish, Standings(clubs.MyCVCLb->clubs, points), clubs.MyCVCLb->clubId);
    const Standings players(clubs.MyCVCLb->players, points);
    if (players.placeOf(clubs.MyId()) > 0)
        finish.set({{player_score, players.scoreOf(clubs.MyId())},
            {player_competition_rank, players.rankOf(clubs.MyId())}});
}

void LeaderboardReports::tellSeashells(BOBaseEvent& finish) const {
    const auto& clubs = *game().feature<Clubs::Clubs>();
    const auto& board = *clubs.MySeashellCVCLb;
    const Standings standings(board.clubs, [](const auto& club) { return club.seashells; });
    const auto me = std::ranges::find(board.players, clubs.MyId(), &Clubs::SeashellPlayer::id);
    finish.set({{event_complex_map1, standings.asTexts()},
        {event_attribute13_value, standings.placeOf(m_reports.clubId())},
        {event_attribute11_value, standings.scoreOf(m_reports.clubId())},
        {rank_among_clan, me == board.players.end() ? 0 : static_cast<int>(me - board.players.begin()) + 1}});
}
