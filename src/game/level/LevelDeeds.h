#pragma once

#include "Feature.h"
#include "LevelMoments.h"
#include "catalogue/PieceTypes.h"

// Tells tasks what the player does in levels. Whatever still goes off once the level is decided doesn't count
// as his doing.
class LevelDeeds : public Tracked {
public:
    explicit LevelDeeds(Heart& game);

    struct Win {
        PlayedLevel level;
        int coins = 0, stars = 0;  // paid by the level
        int movesLeft = 0;
    };
    Event<EPieceType, EPieceType> OnPieceRemove;  // the piece, and what hit it: UNKNOWN for a tap
    Event<EPieceType> OnPowerUpExplode;
    Event<> OnPearlsJoined;
    Event<> OnFirstMove;
    Event<const Win&> OnWin;  // sent before the win is saved: what listeners change is in the same save

private:
    void listen();
    void won(const PlayedLevel& level);

    Heart& m_game;
    int m_coins = 0, m_stars = 0;
};
