#pragma once

#include "clubs/Clubs.h"
#include "events/EventTypes.h"

struct EventsBallanceData;

// The standings of the clubs in an event, and what each member of the player's own club has brought. Each
// event in which clubs compete has its own kind of document on the server. This struct holds what all these
// documents have in common.
struct Rivals {
    struct Member {
        int id = 0;
        std::string name;
        int points = 0;
        Clubs::Roles role{};
        Clubs::Relics relics{};
        int flowers = 0, league = 0;
    };
    struct Club {
        int id = 0;
        std::string name;
        int points = 0;
        std::string icon;
        Clubs::Relics relics{};
    };
    std::int64_t run = 0;
    int clubId = Clubs::noClub;  // the player's
    std::string icon, name;
    std::vector<Member> members;
    std::vector<Club> clubs;

    // Reads the server's last answer. Nothing before the first one.
    static std::optional<Rivals> of(
        EventType event, const Clubs::Clubs& clubs, const EventsBallanceData& balance);
};

int calculateRelicPoints(const Clubs::Relics& relics, const EventsBallanceData& balance);
