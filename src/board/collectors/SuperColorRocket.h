#pragma once

#include "pieces/WidePiece.h"

#include <vector>

// A rocket of one colour and two cells. Every tile of its colour that pops flies into it; when it is full it
// launches and fires along its row or column to the edge of the board.
class SuperColorRocket final : public WidePiece {
public:
    using WidePiece::WidePiece;

    int Order = 0;  // the rocket's place in the order in which rockets of one colour fill up
    int GoalCount = 0;
    int CountOfCollectedGoals = 0;
    bool ReadyToRemove = false;  // its last tile has arrived

    [[nodiscard]] bool AllGoalsCollected() const {
        return GoalCount > 0 && CountOfCollectedGoals >= GoalCount;
    }
    void DecrementGoalVisuals();  // the view calls it when a tile has arrived
    void CompleteAnimation();     // launches and fires

    [[nodiscard]] static bool IsSuperColorRocketOrSatellit(const Piece& piece);
    [[nodiscard]] static EDirection GetDirection(EPieceType type);
    [[nodiscard]] static EPieceType GetColor(EPieceType type);
    [[nodiscard]] static Shape shapeOf(EPieceType type);
    // The cells that the rocket hits, as distances from its own cell: both of its cells first, then on to
    // the edge.
    [[nodiscard]] static std::vector<Point> GetPowerUpPatterns(EPieceType type, const Slot& slot);

    [[nodiscard]] EPieceType getTutorialType() const override { return EPieceType::SUPER_COLOR_ROCKET_0_0; }
    [[nodiscard]] std::span<const Point> footprint() const override;
    [[nodiscard]] bool AnimationInProcess() const override;
    void setTruePosition() override;
    void addTail(std::span<const Vec2> tail) override;  // `tail` holds its order and its goal count

private:
    int m_shownValue = 0;
};
