#pragma once

#include "catalogue/Coordinates.h"

#include <glm/vec3.hpp>

namespace Quorb {

// Converts board coordinates (cells, y downwards, the middle of the first cell is 0, 0) to places in the
// world and back. Pieces between two cells have fractions.
struct DrawParams {
    Vec2 m_offset;  // the middle of cell (0, 0)
    float m_pieceWidth = 1;
    float m_pieceHeight = 1;
    float m_boardWidth = 0;
    float m_boardHeight = 0;

    DrawParams() = default;
    DrawParams(float boardWidth, float boardHeight, float pieceWidth, float pieceHeight)
        : m_offset{(1 - boardWidth) * pieceWidth / 2, (boardHeight - 1) * pieceHeight / 2},
          m_pieceWidth(pieceWidth),
          m_pieceHeight(pieceHeight),
          m_boardWidth(boardWidth),
          m_boardHeight(boardHeight) {}

    [[nodiscard]] glm::vec3 boardToLocalSpace(float x, float y, float z) const {
        return {m_offset.x + x * m_pieceWidth, m_offset.y - y * m_pieceHeight, z};
    }
    [[nodiscard]] Vec2 localToBoardSpace(const glm::vec3& local) const {
        return {(local.x - m_offset.x) / m_pieceWidth, (m_offset.y - local.y) / m_pieceHeight};
    }
};

}  // namespace Quorb
