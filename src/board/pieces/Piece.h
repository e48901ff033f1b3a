#pragma once

#include "catalogue/Coordinates.h"
#include "catalogue/ElementRule.h"
#include "catalogue/ViewTypes.h"
#include "fwd.h"
#include "time/Clock.h"

#include <vector>

enum class HitSource { pop, powerUp, booster };

// One hit, whatever it comes from. Elements react to it in onHit and nowhere else.
struct Hit {
    HitSource source;
    EPieceType popped = EPieceType::UNKNOWN;  // the colour of the group, when a group popped
    Slots activators = {};                    // the cells that popped next to it
    Piece* trigger = nullptr;                 // the power-up that hits, if there is one
    EDirection side = EDirection::UNDEFINED;  // the side on which the trigger lies
    float key = -1;                           // all hits by one use of a booster have the same key; -1: none

    [[nodiscard]] bool byRocket() const;
    // How many stages the hit takes from a piece that has `left` of them: a super colour rocket takes all, a
    // group one for each cell that popped next to the piece, anything else one.
    [[nodiscard]] int takes(int left) const;
    // The power-up whose effect has to reach the piece before the hit is shown. Null: the hit is shown
    // at once.
    [[nodiscard]] Piece* effect() const { return source == HitSource::powerUp ? trigger : nullptr; }
};

// Anything on the board. A piece fills a slot or lies in the slot's layers. The rules never ask for its
// class, only its hooks.
//
// The hooks answer from the row of the piece's type (see ElementRule), and most elements need no more. A hook
// that can end a piece answers true for "take me out of my slot" and false for "I stay, or have already put
// my next stage in my place". The board owns its pieces until it dies, so effects may still refer to pieces
// that have left it.
class Piece {
public:
    Piece(Quorb::Board& board, EPieceType type);
    virtual ~Piece() = default;
    Piece(const Piece&) = delete;
    Piece& operator=(const Piece&) = delete;

    // Makes a piece. Returns null for an empty cell, and for an unknown type, which is logged as an error.
    static Piece* createInstance(Quorb::Board& board, EPieceType type);

    Quorb::Board& m_board;
    EPieceType m_type;
    Slot* m_inSlot = nullptr;
    // The kind under which the level's limits count this piece.
    EChanceType m_countedAs = EChanceType::CHANCE_UNKNOWN;
    ViewObject m_sprite;
    Vec2 m_originalScale;
    Vec2 m_lastSlotPosition;
    bool m_active = false;  // a power-up that an explosion has collected and will set off
    bool m_locked = false;  // a new piece that ignores hits until its element unlocks it
    bool m_click_while_falling_lock = false;
    bool m_underPlacePowerUpEffect = false;  // the view moves it into a new power-up, and has counted it

    [[nodiscard]] const ElementRule& rule() const { return elementRule(m_type); }
    // The colour of a piece whose row of rules covers six colours.
    [[nodiscard]] EPieceType color() const { return EPieceType::BALL_RED + (m_type - rule().type); }
    [[nodiscard]] virtual bool answersTo(EPieceType popped) const {
        return !rule().ownColor || popped == color();
    }
    [[nodiscard]] float getZOrder(float y) const;
    [[nodiscard]] bool hasBlockingQuorbLayers() const;  // something shields its slot
    [[nodiscard]] bool hasBlockingOverLayer() const;    // a layer above this one shields the slot
    void changeSprite(ViewObject sprite);
    void Lock() { m_locked = true; }

    // ---- Hits -----------------------------------------------------------------------------------
    virtual bool quorb(Piece* /*trigger*/) { return false; }  // called when the piece's own group pops
    virtual bool click() { return false; }                    // true: the tap did something
    virtual bool nearQuorb(EPieceType popped, Slots activators);
    virtual bool powupActivate(Piece* trigger, EDirection side);
    virtual bool hit(Piece* trigger, float hitEventKey);
    // Called when the tile under this layer pops.
    virtual bool aboveQuorb(Piece* /*trigger*/) { return false; }
    virtual bool pick(float hitEventKey) { return hit(nullptr, hitEventKey); }
    virtual bool winExplode() { return false; }

    // ---- Turns ----------------------------------------------------------------------------------
    // A turn end calls one of these three functions, depending on its TurnEndType: the first for TURN, the
    // second for NO_TURN, the third for JEMS_WHEEL.
    virtual void changeOnTurn() { onBoardAffected(); }
    virtual void onSlotAffectedNoChangeTurn() { onBoardAffected(); }
    virtual void onSuperHitNoClick() { onBoardAffected(); }
    virtual void onBoardAffected() {}
    virtual void flip() {}
    virtual void lockNextFlip() {}
    virtual void rotate() {}
    virtual void OnSwipe() {}
    [[nodiscard]] virtual Slots getSlotsToSwipe() const { return {}; }
    [[nodiscard]] virtual bool endMovingRequired() const { return false; }
    [[nodiscard]] virtual bool AnimationInProcess() const { return false; }

    // ---- What it is -----------------------------------------------------------------------------
    [[nodiscard]] virtual EPieceType getGoalType() const;
    [[nodiscard]] virtual EPieceType getTutorialType() const { return getGoalType(); }
    [[nodiscard]] virtual int getLayer() const { return rule().layer ? 1 : -1; }  // -1: it fills its slot
    [[nodiscard]] virtual bool isBall() const { return false; }                   // a colour tile
    [[nodiscard]] virtual bool isChibiActivator() const { return false; }
    [[nodiscard]] virtual bool isChangeable() const { return false; }
    [[nodiscard]] virtual bool isSpending() const { return false; }  // may be swapped, or replaced by water
    [[nodiscard]] virtual bool isBlockingClick() const { return rule().stopsTaps; }
    [[nodiscard]] virtual bool isBlockingQuorb() const { return rule().shields; }
    [[nodiscard]] virtual bool isBlocksFallingLayer() const { return rule().stopsFalls; }
    [[nodiscard]] virtual bool isSuitableForBoosterLayer() const { return false; }
    [[nodiscard]] virtual bool isLegalToSpawnCoralBubble() const;
    [[nodiscard]] virtual bool hasPick() const { return true; }
    [[nodiscard]] virtual bool canBeActivated() const { return true; }
    [[nodiscard]] virtual int getTurnsAmount() const { return 0; }
    [[nodiscard]] virtual Piece* coveredPiece() const { return nullptr; }  // the piece under a pin map
    virtual void cover(Piece& /*piece*/) {}  // from now on this is the piece under the pin map
    [[nodiscard]] virtual int pinsLeft() const { return 0; }
    virtual void setBlocked(bool /*blocked*/) {}
    virtual void setIndex(int /*index*/) {}
    virtual void setPins(int /*code*/) {}
    // `tail` is from the piece's cell in the level file
    virtual void addTail(std::span<const Vec2> /*tail*/) {}
    virtual void UpdateType(EPieceType /*type*/) {}

    // ---- Place and fall -------------------------------------------------------------------------
    virtual void placeIn(Slot& slot, bool setPosition);
    virtual void setTruePosition();
    virtual void removeFromSlot(bool unregister);
    [[nodiscard]] virtual bool isFalling() const { return rule().falls; }
    virtual void onFall(Seconds /*after*/, Seconds /*duration*/) {}  // called when the piece begins to fall
    virtual bool droppedInside() { return false; }  // called when a tile has fallen into this cobweb
    // Whether the piece can fall along this path. A piece of several cells needs free cells beside it, and
    // enough cells where it lands.
    [[nodiscard]] virtual bool fallsFreely(Slots /*path*/) const { return true; }
    [[nodiscard]] virtual bool fitsInto(const Slot& /*slot*/) const { return true; }
    [[nodiscard]] virtual Slot* getAdditionalSlotForColumnSearch() const { return nullptr; }
    [[nodiscard]] virtual bool isRightSatellite() const { return false; }
    // The other cells that the piece fills, as distances from its own cell.
    [[nodiscard]] virtual std::span<const Point> footprint() const { return {}; }
    [[nodiscard]] virtual bool isPartOfWider() const { return !footprint().empty(); }

    // ---- For the view ---------------------------------------------------------------------------
    [[nodiscard]] virtual ViewObject getObjectToRotate() const { return m_sprite; }
    [[nodiscard]] virtual ViewObject getIllegalMoveAnimationObj() const { return m_sprite; }
    [[nodiscard]] virtual float getAdditionalZforLayer() const { return 0; }
    virtual void gotShaked(int /*tween*/) {}

protected:
    // Answers a hit that no cover has stopped. By default the piece is replaced by its next stage. If its
    // ElementRule names none, it leaves for its goal.
    virtual bool onHit(const Hit& hit);
    // Two ways to answer a hit. onHit returns their result. becomes() puts the successor in this piece's
    // place; a super colour rocket hits the successor, too.
    bool becomes(Piece& successor, const Hit& hit);
    bool goes(const Hit& hit);  // the piece leaves for its goal
    // Sends something that the piece held to the goals. `look` is an object that the view already shows for
    // it, if there is one. Returns the seconds until the flight is shown.
    float gives(EPieceType type, const Hit& hit, ViewObject look = {});
    Piece& comesOut(EPieceType type, ViewObject look = {});  // makes the piece that `gives` sends
    // Seconds until the hit is shown.
    [[nodiscard]] float delayOf(const Hit& hit);
    [[nodiscard]] virtual bool isReached(const Hit& hit) const;

private:
    bool takeHit(const Hit& hit) { return isReached(hit) && onHit(hit); }
};

[[nodiscard]] constexpr bool isPowerUp(EPieceType type) {
    return isWithin(type, EPieceType::DIAMOND_5, EPieceType::RECHARGEABLE);
}
// Whether `isIn` stands for rockets of either direction, and `value` is one of these rockets.
[[nodiscard]] constexpr bool isIncludedIn(EPieceType value, EPieceType isIn) {
    using enum EPieceType;
    return (isIn == LINE_3_ROCKET_EITHER && (value == LINE_3_ROCKET_HORZ || value == LINE_3_ROCKET_VERT)) ||
           (isIn == LINE_1_ROCKET_EITHER && (value == LINE_1_ROCKET_HORZ || value == LINE_1_ROCKET_VERT));
}
