#pragma once

#include "catalogue/FallingTypes.h"
#include "pieces/Piece.h"

// A colour tile. Its type is its colour. Other pieces with the type of a colour join the groups of that
// colour, too.
class BallPiece : public Piece {
public:
    BallPiece(Quorb::Board& board, EPieceType color);

    bool ContainsMusicalNote = false;  // a drum made it: it changes colour at every turn end
    [[nodiscard]] IconType GetIcon() const { return m_icon; }
    void SetIcon(IconType icon);  // sets the icon and shows it
    [[nodiscard]] virtual IconType GetDefaultIcon() const { return static_cast<IconType>(m_type); }
    virtual void ChangeColor();  // changes to the colour that was drawn at the last turn end

    bool click() override;
    bool quorb(Piece* trigger) override;
    bool powupActivate(Piece* trigger, EDirection side) override;
    bool hit(Piece* trigger, float hitEventKey) override;
    void changeOnTurn() override;
    void setBlocked(bool blocked) override;
    [[nodiscard]] bool isBall() const override { return true; }
    [[nodiscard]] bool isFalling() const override { return true; }
    [[nodiscard]] bool isChibiActivator() const override { return !m_blocked; }
    [[nodiscard]] bool isSpending() const override { return !m_blocked; }
    [[nodiscard]] bool isChangeable() const override { return ContainsMusicalNote && !m_blocked; }

protected:
    void RemoveBallPieceWithEffect(Piece* trigger);
    void makeIcon();
    [[nodiscard]] bool isBlocked() const { return m_blocked; }

private:
    void popLayers(Piece* trigger);
    void collectNote();

    bool m_blocked = false;
    IconType m_icon = IconType::UNDEFINED;
    ViewObject m_iconSprite;
    EPieceType m_nextType = EPieceType::UNKNOWN;
};

// A tile that changes its colour at every turn end.
class BallChangeablePiece : public BallPiece {
public:
    BallChangeablePiece(Quorb::Board& board, EPieceType color);
    [[nodiscard]] IconType GetDefaultIcon() const override;
    [[nodiscard]] EPieceType getGoalType() const override;
    [[nodiscard]] EPieceType getTutorialType() const override { return BALL_CHANGEABLE; }
    [[nodiscard]] bool isChangeable() const override { return !isBlocked(); }
    [[nodiscard]] bool endMovingRequired() const override { return true; }
    void removeFromSlot(bool unregister) override;
};

// A tile that can't be tapped, but pops its group by itself when the board is quiet.
class ChargedTile : public BallPiece {
public:
    ChargedTile(Quorb::Board& board, EPieceType type);
    bool Activate();  // false: the tile has no group
    [[nodiscard]] EPieceType getGoalType() const override { return CHARGED_TILE_GOAL; }
    bool click() override { return false; }
    [[nodiscard]] bool AnimationInProcess() const override { return m_animationInProcess; }
    void removeFromSlot(bool unregister) override;

private:
    bool m_animationInProcess = false;
};
