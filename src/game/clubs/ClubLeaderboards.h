#pragma once

#include "clubs/ClubDocuments.h"

// The leaderboards of events that clubs play together, as the server writes them.
namespace Clubs {

// The list of the club chest: the members of the player's own club.
struct Leaderboard {
    struct Player {
        int id = 0;
        std::string name;
        int keys = 0;
        Roles role = Roles::Player;
        int cups = 0;
        std::int64_t goldCupsTournamentID = 0;
        RECORD(Player, id, name, keys, role, cups, goldCupsTournamentID)
    };
    int id = 0;
    std::int64_t version = 0;
    int clubId = 0;  // -1: the player has ended without one
    std::int64_t eventId = 0;
    std::string icon;
    std::vector<Player> players;
    RECORD(Leaderboard, id, version, clubId, eventId, icon, players)
};

// The list of an event in which clubs compete: what the members of the player's club have gathered, and what
// each club has.
template <class OnePlayer, class OneClub>
struct LeaderboardCVC {
    using Player = OnePlayer;
    using Club = OneClub;
    int id = 0;
    std::int64_t version = 0;
    int clubId = 0;
    std::int64_t eventId = 0;
    std::string icon, name;
    std::vector<Player> players;
    std::vector<Club> clubs;
    RECORD(LeaderboardCVC, id, version, clubId, eventId, icon, name, players, clubs)
};

struct RelicPlayer {
    int id = 0;
    std::string name;
    Roles role = Roles::Player;
    Relics relics{};
    RECORD(RelicPlayer, id, name, role, relics)
};
struct RelicClub {
    int id = 0;
    std::string icon, name;
    Relics relics{};
    RECORD(RelicClub, id, icon, name, relics)
};
struct RelicLeaderboardCVC : LeaderboardCVC<RelicPlayer, RelicClub> {};

struct FlowerPlayer {
    int id = 0;
    std::string name;
    Roles role = Roles::Player;
    int flowers = 0, flowerPoints = 0;
    RECORD(FlowerPlayer, id, name, role, flowers, flowerPoints)
};
struct FlowerClub {
    int id = 0;
    std::string icon, name;
    int flowers = 0, flowerPoints = 0;
    RECORD(FlowerClub, id, icon, name, flowers, flowerPoints)
};
struct FlowerLeaderboardCVC : LeaderboardCVC<FlowerPlayer, FlowerClub> {};

struct SeashellPlayer {
    int id = 0;
    std::string name;
    Roles role = Roles::Player;
    int seashells = 0, level = 0, league = 0;
    RECORD(SeashellPlayer, id, name, role, seashells, level, league)
};
struct SeashellClub {
    int id = 0;
    std::string icon, name;
    int seashells = 0;
    RECORD(SeashellClub, id, icon, name, seashells)
};
struct SeashellLeaderboardCVC : LeaderboardCVC<SeashellPlayer, SeashellClub> {};

}  // namespace Clubs
