#pragma once

#include "Feature.h"
#include "LevelMoments.h"
#include "catalogue/PieceTypes.h"

// What the player does in levels, for tasks that count it. What still goes off once the level is decided is none of his doing.
class LevelDeeds : public Tracked {
public:
    explicit LevelDeeds(Heart& game);

    struct Win {
        PlayedLevel level;
        int coins = 0, stars = 0;  // that it has paid
        int movesLeft = 0;
    };
    Event<EPieceType, EPieceType> OnPieceRemove;  // and what hit it: UNKNOWN for a tap
    Event<EPieceType> OnPowerUpExplode;
    Event<> OnPearlsJoined;
    Event<> OnFirstMove;
    Event<const Win&> OnWin;  // within the save that holds all of it

private:
    void listen();
    void won(const PlayedLevel& level);

    Heart& m_game;
    int m_coins = 0, m_stars = 0;
};
