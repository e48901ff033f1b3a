#include "club_events/Rivals.h"

#include "events/EventsBallanceData.h"

namespace {

template <class Board, class Points>
std::optional<Rivals> from(const std::optional<Board>& board, Points pointsOf) {
    if (!board) return std::nullopt;
    Rivals made{.run = board->eventId, .clubId = board->clubId, .icon = board->icon, .name = board->name};
    for (const auto& each : board->players) {
        Rivals::Member member{.id = each.id, .name = each.name, .points = pointsOf(each), .role = each.role};
        if constexpr (requires { each.relics; }) member.relics = each.relics;
        if constexpr (requires { each.flowers; }) member.flowers = each.flowers;
        if constexpr (requires { each.league; }) member.league = each.league;
        made.members.push_back(std::move(member));
    }
    for (const auto& each : board->clubs) {
        Rivals::Club club{.id = each.id, .name = each.name, .points = pointsOf(each), .icon = each.icon};
        if constexpr (requires { each.relics; }) club.relics = each.relics;
        made.clubs.push_back(std::move(club));
    }
    return made;
}

}  // namespace

int calculateRelicPoints(const Clubs::Relics& relics, const EventsBallanceData& balance) {
    int points = 0;
    for (std::size_t kind = 0; kind < relics.size(); ++kind)
        points += relics[kind] * balance.relicHunterRewardData.getRelicPoints(static_cast<ScoreRelic>(kind));
    return points;
}

std::optional<Rivals> Rivals::of(
    EventType event, const Clubs::Clubs& clubs, const EventsBallanceData& balance) {
    if (event == EventType::RELIC_HUNTER)
        return from(
            clubs.MyCVCLb, [&](const auto& each) { return calculateRelicPoints(each.relics, balance); });
    if (event == EventType::FLOWER)
        return from(clubs.MyFlowerCVCLb, [](const auto& each) { return each.flowerPoints; });
    return from(clubs.MySeashellCVCLb, [](const auto& each) { return each.seashells; });
}
