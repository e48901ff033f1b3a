/*
 * Turns a set of covered cells into triangles for the area shader. buildEffectGeometry visits the
 * whole board; for each cell, Builder works out how the four corners meet their neighbours, then
 * where a new cell starts to fill, and only then emits triangles. A covered cell gives eight, two
 * for each corner; an empty one gives just the corners that lie between two covered sides. Builder
 * holds references only, so it must not outlive what it was given.
 */
#include "board_view/AreaSurface.h"

#include <algorithm>
#include <array>

namespace {

constexpr glm::vec2 halfCell{0.54f, 0.54f};  // cells overlap a little

// How one corner of a cell meets its neighbours.
struct WaterCorner {
    // How early this corner of a new cell fills: 1 first, -1 last. If it is 0 at all four corners, the cell
    // fills evenly.
    float filled = -1;
    bool round = false, inverted = false;
    bool lineLeft = false, lineRight = false;
    bool lineoutLeft = false, lineoutRight = false;
    bool backDraw = false;
};
using Corners = std::array<WaterCorner, 4>;

// The corners of a cell, clockwise from the lower left one. Each corner lies between two sides of the cell.
// Its triangle runs from the middle of the second side over the corner to the middle of the first.
struct Place {
    Point across, along;  // the neighbours beyond its first and its second side
    // In half cells from the middle, with y upwards, whereas y in the neighbour steps above grows
    // downwards.
    glm::vec2 from, corner, to;
};
constexpr std::array<Place, 4> places = {
    Place{{-1, 0}, {0, 1}, {0, -1}, {-1, -1}, {-1, 0}},
    Place{{0, -1}, {-1, 0}, {-1, 0}, {-1, 1}, {0, 1}},
    Place{{1, 0}, {0, -1}, {0, 1}, {1, 1}, {1, 0}},
    Place{{0, 1}, {1, 0}, {1, 0}, {1, -1}, {0, -1}},
};
constexpr std::size_t next(std::size_t corner) { return (corner + 1) % 4; }
constexpr std::size_t before(std::size_t corner) { return (corner + 3) % 4; }
constexpr bool isUpper(std::size_t corner) { return corner == 1 || corner == 2; }

struct Neighbours {
    bool first, second, diagonal;  // whether these neighbours of a corner are covered
};

class Builder {
public:
    Builder(const AreaCells& cells, const Quorb::DrawParams& board, AreaSurface& surface)
        : m_cells(cells), m_board(board), m_surface(surface) {}

    void cell(int x, int y, float progress) {
        m_centre = m_board.boardToLocalSpace(static_cast<float>(x), static_cast<float>(y), 0);
        m_progress = progress;
        Corners corners;
        const bool covered = m_cells.slot(x, y);
        for (std::size_t i = 0; i < 4; ++i) {
            const Neighbours near = around(x, y, i);
            corners[i] = covered ? outer(near) : WaterCorner();
            corners[i].inverted = !covered && near.first && near.second;
            // The upper edge is made of the upper half of a covered cell with nothing above it,
            // and of the lower corners of empty cells, which round the notch beside a step.
            corners[i].backDraw = covered ? isUpper(i) && !m_cells.slot(x, y - 1) : !isUpper(i);
        }
        // Has to wait until all four corners are made, since it also sets adjacent ones, and has
        // to precede the triangles, which average them.
        if (covered) seed(x, y, corners);
        for (std::size_t i = 0; i < 4; ++i)
            if (covered || corners[i].inverted) corner(i, corners);
        for (std::size_t i = 0; i < 4 && covered; ++i) inner(i, corners);
    }

private:
    [[nodiscard]] Neighbours around(int x, int y, std::size_t corner) const {
        const auto [across, along, from, at, to] = places[corner];
        return {m_cells.slot(x + across.x, y + across.y), m_cells.slot(x + along.x, y + along.y),
            m_cells.slot(x + across.x + along.x, y + across.y + along.y)};
    }

    // With both sides covered no flag is set, even if the diagonal cell is empty: that cell then
    // draws its own inverted corner. With one side open, the diagonal decides between line and
    // lineout; with both open, between round and both lineouts.
    static WaterCorner outer(const Neighbours& near) {
        WaterCorner corner;
        corner.round = !near.first && !near.second && !near.diagonal;
        corner.lineLeft = !near.first && near.second && !near.diagonal;
        corner.lineRight = near.first && !near.second && !near.diagonal;
        corner.lineoutLeft = !near.first && near.diagonal;
        corner.lineoutRight = !near.second && near.diagonal;
        return corner;
    }

    // Lets a new cell fill from the sides at which it touches other cells of the area.
    void seed(int x, int y, Corners& corners) const {
        bool touchedEverywhere = true;
        for (std::size_t i = 0; i < 4; ++i) {
            const Neighbours near = around(x, y, i);
            touchedEverywhere &= near.first || near.second || near.diagonal;
            // The far end of a touching side is set as well: next shares the first side, before
            // the second. With a single neighbour, on the left, both left corners get 1 and both
            // right ones stay at -1.
            if (near.first != near.second || near.diagonal) corners[i].filled = 1;
            if (near.first && (!near.second || near.diagonal)) corners[next(i)].filled = 1;
            if (near.second && (!near.first || near.diagonal)) corners[before(i)].filled = 1;
        }
        // With a neighbour at every corner there is no free end to fill towards.
        if (touchedEverywhere)
            for (WaterCorner& corner : corners) corner.filled = 0;
    }

    void corner(std::size_t i, const Corners& corners) {
        const float here = corners[i].filled;
        // The middle of a side takes the mean of the corners at its ends, here as in inner, so
        // that both triangles agree along their shared edge.
        const float from = corners[i].inverted ? here : (here + corners[before(i)].filled) / 2;
        const float to = corners[i].inverted ? here : (here + corners[next(i)].filled) / 2;
        triangle(corners[i], corners[i].backDraw,
            {{{places[i].from, {1, 0}, from}, {places[i].corner, {0, 0}, here}, {places[i].to, {0, 1}, to}}});
    }

    void inner(std::size_t i, const Corners& corners) {
        float middle = 0;
        for (const WaterCorner& corner : corners) middle += corner.filled / 4;
        const float from = (corners[i].filled + corners[before(i)].filled) / 2;
        const float to = (corners[i].filled + corners[next(i)].filled) / 2;
        triangle(corners[i], corners[i].backDraw,
            {{{places[i].from, {1, 0}, from}, {places[i].to, {0, 1}, to}, {{0, 0}, {1, 1}, middle}}});
    }

    struct Corner {
        glm::vec2 at, uv;
        float filled;
    };
    void triangle(const WaterCorner& of, bool alsoBehind, const std::array<Corner, 3>& corners) {
        const auto flag = [](bool set) { return static_cast<std::uint8_t>(set ? 255 : 0); };
        const glm::vec2 half = halfCell * glm::vec2(m_board.m_pieceWidth, m_board.m_pieceHeight);
        for (const Corner& corner : corners) {
            // Green and blue stay unambiguous: round needs an empty diagonal neighbour and
            // lineoutLeft a covered one, so only an inverted corner sets both.
            const Vertex vertex{m_centre + glm::vec3(corner.at * half, 0), {0, 0, 1}, corner.uv,
                {of.lineLeft, of.lineRight},
                {clr(corner.filled), flag(of.round || of.inverted), flag(of.lineoutLeft || of.inverted),
                    flag(of.lineoutRight)}};
            m_surface.front.push_back(vertex);
            if (alsoBehind) m_surface.back.push_back(vertex);
        }
    }

    [[nodiscard]] std::uint8_t clr(float val) const {
        // An unchanged cell must be full everywhere, but at progress 1 the formula would give 0
        // for a corner of -1.
        if (m_progress == 0 || m_progress == 1) return m_progress == 0 ? 0 : 255;
        // At progress 0.875, corners of 1, 0 and -1 give 1.5, 0.5 and -0.5, which become 255, 127
        // and 0. Those of 0 are full at 0.75, those of -1 at 0.5.
        return static_cast<std::uint8_t>(std::clamp(4 - 4 * m_progress + val, 0.f, 1.f) * 255);
    }

    const AreaCells& m_cells;
    const Quorb::DrawParams& m_board;
    AreaSurface& m_surface;
    glm::vec3 m_centre{0, 0, 0};
    float m_progress = 1;
};

}  // namespace

AreaCells::AreaCells(int width, int height, std::span<const Vec2> covered)
    : m_width(width), m_height(height), m_covered(static_cast<std::size_t>(width * height)) {
    // Each cell must lie on the board: index, unlike slot, doesn't check.
    for (const Vec2 cell : covered)
        m_covered[index(static_cast<int>(cell.x), static_cast<int>(cell.y))] = true;
}

AreaSurface buildEffectGeometry(const AreaCells& cells, const Quorb::DrawParams& board,
    const std::function<float(int x, int y)>& progress) {
    AreaSurface surface;
    Builder builder(cells, board, surface);
    // Empty cells are visited too, for their inverted corners. None is missed beyond the rim,
    // where a cell has at most one covered side.
    for (int x = 0; x < cells.width(); ++x)
        for (int y = 0; y < cells.height(); ++y) builder.cell(x, y, progress ? progress(x, y) : 1);
    return surface;
}
