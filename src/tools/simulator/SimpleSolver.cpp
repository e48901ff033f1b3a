#include "SimpleSolver.h"

#include "Board.h"

#include <algorithm>
#include <cstdlib>

namespace QuorbSim {

namespace {

using Group = std::vector<GridPiece>;

bool has(const Group& group, GridPiece cell) { return std::ranges::find(group, cell) != group.end(); }

// Finds the largest group of one type.
class GroupSearch {
public:
    GroupSearch(const Grid& grid, EPieceType type) : m_grid(grid), m_type(type) {
        for (int y = 0; y < grid.height(); ++y)
            for (int x = 0; x < grid.width(); ++x)
                if (Group group = measured({x, y}); group.size() > best.size()) best = std::move(group);
    }
    Group best;  // its first cell is the one to tap

private:
    [[nodiscard]] bool isOfType(GridPiece cell) const {
        const Slot* slot = m_grid.at(cell.x, cell.y);
        return slot && slot->m_filledWith && slot->m_filledWith->m_type == m_type;
    }

    // The group around this cell. Empty if the cell belongs to the best group, or touches it.
    [[nodiscard]] Group measured(GridPiece first) const {
        if (!isOfType(first) || has(best, first)) return {};
        Group group{first};
        for (int radius = 1; radius < std::max(m_grid.width(), m_grid.height()); ++radius) {
            const std::size_t before = group.size();
            if (!growOnRing(group, radius)) return {};
            if (group.size() == before) break;
        }
        return group;
    }

    // Adds touching cells to the group that lie on the ring with this radius around the group's first cell.
    // Goes round the ring twice, because a cell that is added late may join cells that were passed before.
    // Returns false when the group touches the best one.
    bool growOnRing(Group& group, int radius) const {
        const auto [x, y] = group.front();
        const int left = std::max(x - radius, 0), right = std::min(x + radius, m_grid.width() - 1);
        const int low = std::max(y - radius, 0), high = std::min(y + radius, m_grid.height() - 1);
        const auto row = [&](int at) {
            for (int each = left; at >= 0 && at < m_grid.height() && each <= right; ++each)
                if (!join(group, {each, at})) return false;
            return true;
        };
        const auto column = [&](int at) {
            for (int each = low; at >= 0 && at < m_grid.width() && each <= high; ++each)
                if (!join(group, {at, each})) return false;
            return true;
        };
        const auto around = [&] {
            return row(y + radius) && column(x + radius) && row(y - radius) && column(x - radius);
        };
        return around() && around();
    }

    bool join(Group& group, GridPiece cell) const {
        const auto touches = [cell](GridPiece other) {
            return std::abs(cell.x - other.x) + std::abs(cell.y - other.y) == 1;
        };
        if (!isOfType(cell) || has(group, cell) || std::ranges::none_of(group, touches)) return true;
        if (has(best, cell)) return false;
        group.push_back(cell);
        return true;
    }

    const Grid& m_grid;
    const EPieceType m_type;
};

}  // namespace

Vec2 SimpleSolver::solve(Quorb::Board& board, std::vector<GridPiece>& solution) {
    // The types in the order in which they are found on the board. Of two groups with the same size, the one
    // found first is tapped.
    std::vector<EPieceType> types;
    const Grid& grid = board.grid();
    for (int y = 0; y < grid.height(); ++y)
        for (int x = 0; x < grid.width(); ++x)
            if (const Slot* slot = grid.at(x, y); slot && slot->m_filledWith)
                if (const EPieceType type = slot->m_filledWith->m_type;
                    std::ranges::find(types, type) == types.end())
                    types.push_back(type);
    Group best;
    for (const EPieceType type : types)
        if (GroupSearch search(grid, type); search.best.size() > best.size()) best = std::move(search.best);
    if (best.empty()) return {0, 0};
    solution = best;
    return {static_cast<float>(best.front().x), static_cast<float>(best.front().y)};
}

}  // namespace QuorbSim
