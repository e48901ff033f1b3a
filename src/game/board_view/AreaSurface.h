#pragma once

#include "board_view/DrawParams.h"
#include "render/Mesh.h"

#include <functional>
#include <span>
#include <vector>

// The cells of a board that an area covers. Whatever lies outside the board is not covered.
class AreaCells {
public:
    AreaCells() = default;
    AreaCells(int width, int height, std::span<const Vec2> covered);
    [[nodiscard]] int width() const { return m_width; }
    [[nodiscard]] int height() const { return m_height; }
    [[nodiscard]] bool slot(int x, int y) const {
        return x >= 0 && y >= 0 && x < m_width && y < m_height && m_covered[index(x, y)];
    }

private:
    [[nodiscard]] std::size_t index(int x, int y) const { return static_cast<std::size_t>(x * m_height + y); }
    int m_width = 0, m_height = 0;
    std::vector<bool> m_covered;
};

// An area as triangles, three vertices each, around the middles of its cells. The shader `area` draws
// one round outline around all of it. For that, each triangle says how the corner that it belongs to
// meets the cells beside it:
//
//     uv           0 at the edges of the cell, 1 at its middle; x across the first side, y across the second
//     uv2          outlined along the first side, along the second
//     colour red   how far the cell has filled
//     green, blue  1 0: a round corner; 1 1: the corner of an empty cell;
//                  0 1: the outline along the first side goes on at the cell beyond the corner
//     alpha        1: the outline along the second side goes on at the cell beyond the corner
struct AreaSurface {
    std::vector<Vertex> front;
    std::vector<Vertex> back;  // the upper edge once more, to be drawn behind the pieces that stand on it
};
// Builds the surface of the covered cells. While a cell fills, its `progress` falls from 1 to 0; 1 also
// stands for a cell that doesn't change.
AreaSurface buildEffectGeometry(const AreaCells& cells, const Quorb::DrawParams& board,
    const std::function<float(int x, int y)>& progress = {});
