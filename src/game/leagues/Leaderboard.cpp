#include "leagues/Leaderboard.h"

#include "widgets/LocalizationManager.h"

#include <algorithm>

Ranking::Ranking(std::vector<Leaderboard::Player> players, int myId, Order order) {
    if (order == Order::byScore)
        std::ranges::stable_sort(players, std::greater(), &Leaderboard::Player::score);
    rows.reserve(players.size());
    for (Leaderboard::Player& player : players) {
        const bool tie = !rows.empty() && rows.back().player.score <= player.score;
        const int place = tie ? rows.back().place : static_cast<int>(rows.size()) + 1;
        if (player.id == myId) owner = rows.size();
        rows.push_back({std::move(player), place});
    }
}

std::string LeagueManager::getLeagueName(int league) {
    static constexpr std::string_view leagueNames[] = {"BRONZE LEAGUE", "SILVER LEAGUE", "GOLD LEAGUE",
        "PLATINUM LEAGUE", "DIAMOND LEAGUE", "MASTER LEAGUE", "CHAMPIONS LEAGUE"};
    if (league < 0 || league >= static_cast<int>(std::size(leagueNames))) return "";
    return L::t(leagueNames[league]);
}
