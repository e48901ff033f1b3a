#pragma once

#include "data/Record.h"

// Somebody else who plays the game, as the server describes him: a friend on the social network or on the
// games service, or one who was added in the game.
struct Friend {
    int playerId = 0, clubId = -1;
    std::string playerName, clubName, clubIcon;
    int level = 0, league = 0;
    std::optional<std::string> fbId, pgsId;  // a missing id differs from an empty one
    int cups = 0;
    std::int64_t goldCupsTournamentID = 0;
    bool corvaneFriend = false;  // was added in the game

    // What the player may still do for him today.
    bool canSendLife = true, canAskLife = true, canSendLantern = true, canAskLantern = true;

    RECORD(Friend, playerId, clubId, playerName, clubName, clubIcon, level, league, fbId, pgsId, cups,
        goldCupsTournamentID, corvaneFriend)
};
