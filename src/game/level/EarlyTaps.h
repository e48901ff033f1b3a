#pragma once

#include "catalogue/Coordinates.h"
#include "catalogue/PieceTypes.h"
#include "fwd.h"
#include "time/Tweens.h"

#include <memory>
#include <vector>

class BoosterActivator;
class LevelManager;

// Quick players tap the next tiles before the board is ready. Such a tap waits for its tile, even if that has
// fallen meanwhile (input buffering).
//
// The last tap counts first, since that is where the player looks. The one before it has to wait for longer,
// so it counts only if it still does what he saw. A pearl and the tile beside it that is tapped next are
// one tap.
class EarlyTaps : public Tracked {
public:
    explicit EarlyTaps(LevelManager& level) : m_level(level) {}
    void keep(Vec2 cell);
    void tryNow();
    void forget() { m_taps.clear(); }

private:
    struct Tap {
        const Piece* tile;  // lives as long as the board
        EPieceType type;
        bool forTool;                     // for a tool that was pressed, but isn't armed yet
        std::vector<const Piece*> group;  // what the player saw that the tap would pop
        const Piece* pearl = nullptr;     // the pearl that was tapped right before, for this tile
        bool waitsLonger = false;         // another tap has counted meanwhile
        std::shared_ptr<BoosterActivator> armed = {};  // the tool that was armed at the time of the tap
        Seconds until = 0;
        [[nodiscard]] bool isPearlAlone() const { return type == EPieceType::RECHARGEABLE && !pearl; }
        [[nodiscard]] const Piece* heldPearl() const { return isPearlAlone() ? tile : pearl; }
    };
    void expectSoon(Tap& tap) const;
    [[nodiscard]] bool isMeant(const Tap& tap) const;
    void trySoon();

    LevelManager& m_level;
    std::vector<Tap> m_taps;  // the last one at the end
    TweenId m_nextTry = noTween;
};
