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
    Piece* trigger = nullptr;                 // the power-up, when there is one
    EDirection side = EDirection::UNDEFINED;  // where the trigger lies
    float key = -1;                           // the same for everything that one booster hits

    [[nodiscard]] bool byRocket() const;
    // How many stages the hit takes from a piece that has `left` of them: a super colour rocket
    // takes all, a group one for each cell that popped next to the piece, anything else one.
    [[nodiscard]] int takes(int left) const;
    // The power-up whose effect has to get here before the hit shows; null for a hit that shows at
    // once.
    [[nodiscard]] Piece* effect() const { return source == HitSource::powerUp ? trigger : nullptr; }
};

// Anything on the board: it fills a slot or lies in its layers. The rules never ask for its class,
// only its hooks.
//
// The hooks answer from the row of the piece's type (see ElementRule), which for most elements is
// all there is. A hook that can end a piece answers true for "take me out of my slot" and false for
// "I stay, or have already put my next stage in my place". The board owns its pieces until it dies,
// so effects may name those that are gone.
class Piece {
public:
    Piece(Quorb::Board& board, EPieceType type);
    virtual ~Piece() = default;
    Piece(const Piece&) = delete;
    Piece& operator=(const Piece&) = delete;

    // Null for an empty cell, and for a type that nothing makes, which is logged.
    static Piece* createInstance(Quorb::Board& board, EPieceType type);

    Quorb::Board& m_board;
    EPieceType m_type;
    Slot* m_inSlot = nullptr;
    EChanceType m_countedAs = EChanceType::CHANCE_UNKNOWN;  // among the level's limits
    ViewObject m_sprite;
    Vec2 m_originalScale;
    Vec2 m_lastSlotPosition;
    bool m_active = false;  // a power-up that an explosion has collected and will set off
    bool m_locked = false;  // just made: ignores hits until its element says otherwise
    bool m_click_while_falling_lock = false;
    bool m_underPlacePowerUpEffect = false;  // the view has taken it over and counts it

    [[nodiscard]] const ElementRule& rule() const { return elementRule(m_type); }
    // The colour of a piece whose row of rules covers six colours.
    [[nodiscard]] EPieceType color() const { return EPieceType::BALL_RED + (m_type - rule().type); }
    [[nodiscard]] virtual bool answersTo(EPieceType popped) const {
        return !rule().ownColor || popped == color();
    }
    [[nodiscard]] float getZOrder(float y) const;
    [[nodiscard]] bool hasBlockingQuorbLayers() const;  // something shields its slot
    [[nodiscard]] bool hasBlockingOverLayer() const;    // a layer above its own does
    void changeSprite(ViewObject sprite);
    void Lock() { m_locked = true; }

    // ---- Hits -----------------------------------------------------------------------------------
    virtual bool quorb(Piece* /*trigger*/) { return false; }  // its group pops
    virtual bool click() { return false; }                    // true: the tap did something
    virtual bool nearQuorb(EPieceType popped, Slots activators);
    virtual bool powupActivate(Piece* trigger, EDirection side);
    virtual bool hit(Piece* trigger, float hitEventKey);
    virtual bool aboveQuorb(Piece* /*trigger*/) { return false; }  // what lies under this layer popped
    virtual bool pick(float hitEventKey) { return hit(nullptr, hitEventKey); }
    virtual bool winExplode() { return false; }

    // ---- Turns ----------------------------------------------------------------------------------
    // A turn end calls exactly one of the first three.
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
    [[nodiscard]] virtual bool isSpending() const { return false; }  // may be swapped or overgrown
    [[nodiscard]] virtual bool isBlockingClick() const { return rule().stopsTaps; }
    [[nodiscard]] virtual bool isBlockingQuorb() const { return rule().shields; }
    [[nodiscard]] virtual bool isBlocksFallingLayer() const { return rule().stopsFalls; }
    [[nodiscard]] virtual bool isSuitableForBoosterLayer() const { return false; }
    [[nodiscard]] virtual bool isLegalToSpawnCoralBubble() const;
    [[nodiscard]] virtual bool hasPick() const { return true; }
    [[nodiscard]] virtual bool canBeActivated() const { return true; }
    [[nodiscard]] virtual int getTurnsAmount() const { return 0; }
    [[nodiscard]] virtual Piece* coveredPiece() const { return nullptr; }  // what a pin map hides
    [[nodiscard]] virtual int pinsLeft() const { return 0; }
    virtual void setBlocked(bool /*blocked*/) {}
    virtual void setIndex(int /*index*/) {}
    virtual void setPins(int /*code*/) {}
    virtual void addTail(std::span<const Vec2> /*tail*/) {}  // from its cell in the level
    virtual void UpdateType(EPieceType /*type*/) {}

    // ---- Place and fall -------------------------------------------------------------------------
    virtual void placeIn(Slot& slot, bool setPosition);
    virtual void setTruePosition();
    virtual void removeFromSlot(bool unregister);
    [[nodiscard]] virtual bool isFalling() const { return rule().falls; }
    virtual void onFall(Seconds /*after*/, Seconds /*duration*/) {}  // it has begun to fall
    virtual bool droppedInside() { return false; }                   // something fell into this cobweb
    // A piece of several cells needs free cells beside its path, and cells that exist where it
    // lands.
    [[nodiscard]] virtual bool fallsFreely(Slots /*path*/) const { return true; }
    [[nodiscard]] virtual bool fitsInto(const Slot& /*slot*/) const { return true; }
    [[nodiscard]] virtual Slot* getAdditionalSlotForColumnSearch() const { return nullptr; }
    [[nodiscard]] virtual bool isRightSatellite() const { return false; }
    // The cells that it fills besides its own, as distances from there.
    [[nodiscard]] virtual std::span<const Point> footprint() const { return {}; }
    [[nodiscard]] virtual bool isPartOfWider() const { return !footprint().empty(); }

    // ---- For the view ---------------------------------------------------------------------------
    [[nodiscard]] virtual ViewObject getObjectToRotate() const { return m_sprite; }
    [[nodiscard]] virtual ViewObject getIllegalMoveAnimationObj() const { return m_sprite; }
    [[nodiscard]] virtual float getAdditionalZforLayer() const { return 0; }
    virtual void gotShaked(int /*tween*/) {}

protected:
    // Answers a hit that got through the covers. By default the row of the piece's type does: the
    // next stage takes its place, or the piece goes for its goal.
    virtual bool onHit(const Hit& hit);
    // Two ways to answer a hit; onHit returns what they return. becomes() puts the successor in
    // this piece's place, and a super colour rocket hits the successor, too.
    bool becomes(Piece& successor, const Hit& hit);
    bool goes(const Hit& hit);  // the piece leaves for its goal
    // Sends something that the piece held to the goals, with a look of its own or one that the view
    // had. Returns the seconds until that shows.
    float gives(EPieceType type, const Hit& hit, ViewObject look = {});
    Piece& comesOut(EPieceType type, ViewObject look = {});  // makes what `gives` sends
    // Seconds until the hit shows.
    [[nodiscard]] float delayOf(const Hit& hit);
    [[nodiscard]] virtual bool isReached(const Hit& hit) const;

private:
    bool takeHit(const Hit& hit) { return isReached(hit) && onHit(hit); }
};

[[nodiscard]] constexpr bool isPowerUp(EPieceType type) {
    return isWithin(type, EPieceType::DIAMOND_5, EPieceType::RECHARGEABLE);
}
// Whether a rule for a rocket of either direction covers this one.
[[nodiscard]] constexpr bool isIncludedIn(EPieceType value, EPieceType isIn) {
    using enum EPieceType;
    return (isIn == LINE_3_ROCKET_EITHER && (value == LINE_3_ROCKET_HORZ || value == LINE_3_ROCKET_VERT)) ||
           (isIn == LINE_1_ROCKET_EITHER && (value == LINE_1_ROCKET_HORZ || value == LINE_1_ROCKET_VERT));
}
