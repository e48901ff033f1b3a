#pragma once

#include "catalogue/BlockTypes.h"
#include "pieces/Piece.h"

// A piece that hops to a neighbour at every turn end.
class SwipingPowerUpblocker final : public Piece {
public:
    using Piece::Piece;
    bool SkipNextChangeTurn = false;  // it stays where it is at the next turn end, because it is new

    void changeOnTurn() override;
    [[nodiscard]] Slots getSlotsToSwipe() const override;
    [[nodiscard]] bool endMovingRequired() const override { return true; }
};

// A totem locks and unlocks in turn. While it is locked, only a pickaxe or a super colour rocket reaches it.
class Totem final : public Piece {
public:
    using Piece::Piece;
    bool powupActivate(Piece* trigger, EDirection side) override;
    bool pick(float hitEventKey) override;
    void changeOnTurn() override;

private:
    [[nodiscard]] bool isLocked() const { return m_type == TOTEM_LOCK_BLOCKER_LOCKED; }
    Piece& createTotemUnLocked();
    void lockAgain();
};

// A piece that gives the player moves when it is taken.
class TurnsGivingBlocker final : public Piece {
public:
    using Piece::Piece;
    bool winExplode() override;
    [[nodiscard]] int getTurnsAmount() const override;

private:
    bool onHit(const Hit& hit) override;
};
