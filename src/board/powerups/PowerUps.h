#pragma once

#include "catalogue/Coordinates.h"
#include "catalogue/PieceTypes.h"
#include "catalogue/ViewTypes.h"
#include "design/Level.h"
#include "fwd.h"

#include <array>
#include <vector>

// Says which power-up a group earns, and does what power-ups do when they go off.
class PowerUps {
public:
    explicit PowerUps(Quorb::Board& board) : m_board(board) {}
    void init(std::vector<PowerUp> rules, int width, int height);

    // Returns the power-up that a group of this size earns; UNKNOWN if it earns none.
    [[nodiscard]] EPieceType getMaxPowerUpByPieces(int pieces) const;
    [[nodiscard]] int getChibiFillByType(EPieceType type) const;
    [[nodiscard]] std::vector<Slot*> getActivePowerUpExistOnBoard() const;
    [[nodiscard]] std::span<const Point> patternOf(EPieceType type) const;  // the cells it hits

    // Takes the power-up away and hits its cells. Then other power-ups in these cells go off, one
    // after another.
    void powerUpEffect(Piece& piece, Piece* trigger);
    // The side of a hit cell on which the power-up lies. Only rockets hit from one side.
    [[nodiscard]] static EDirection getTriggerDirection(Vec2 trigger, Vec2 cell, EPieceType type);

    void ExplodeByRainbow(Vec3 screenPosition);  // gives event points for a tile that a chibi took
    void AddPowerUpPoints(const Piece& powerUp);
    // The number of tiles that the chibis on the board would take. It is used when the player skips the
    // win sequence.
    int getSimulatedRainbowQuorbs();

private:
    using Pattern = std::vector<Point>;
    void hitCell(Slot& slot, Piece& powerUp, EDirection side);
    void setOffCollected(Slots collected, Piece& powerUp, Piece* trigger);

    Quorb::Board& m_board;
    std::vector<PowerUp> m_powerUps;
    std::array<Pattern, 9> m_powerUpPatterns;  // by type, from DIAMOND_5 on
};

// The picture on the tiles of a group that would make this power-up. Tiles that change their colour
// have pictures of their own.
IconType GetPowerUpIcon(EPieceType powerUp, EPieceType tile);
