#pragma once

#include "catalogue/Coordinates.h"
#include "catalogue/PieceTypes.h"
#include "catalogue/ViewTypes.h"
#include "fwd.h"
#include "level/Level.h"

#include <unordered_map>
#include <vector>

// What groups earn, and what it does when it goes off.
class PowerUps {
public:
    explicit PowerUps(Quorb::Board& board) : board_(board) {}
    void init(std::vector<PowerUp> rules, int width, int height);

    [[nodiscard]] EPieceType getMaxPowerUpByPieces(int pieces) const;  // UNKNOWN: such a group earns nothing
    [[nodiscard]] int getChibiFillByType(EPieceType type) const;
    void powerUpEffect(Piece& piece, Piece* trigger);
    [[nodiscard]] std::vector<Slot*> getActivePowerUpExistOnBoard() const;
    void ExplodeByRainbow(const Piece& piece);  // event points for a tile that a chibi took
    void AddPowerUpPoints(const Piece& powerUp);
    int getSimulatedRainbowQuorbs();

private:
    Quorb::Board& board_;
    std::vector<PowerUp> m_powerUps;
    std::unordered_map<EPieceType, std::vector<Point>> m_powerUpPatterns;
};

// The picture on the tiles of a group that would make this power-up. Tiles that change their colour have their own.
IconType GetPowerUpIcon(EPieceType powerUp, EPieceType tile);
