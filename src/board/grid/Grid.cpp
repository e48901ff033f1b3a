#include "grid/Grid.h"

#include "pieces/Piece.h"

#include <algorithm>
#include <cmath>

Slot* Grid::atIndex(int index) const {
    return index < 0 || m_width == 0 ? nullptr : at(index % m_width, index / m_width);
}

bool Grid::IsValidCell(Vec2 cell) const {
    return cell.x == std::floor(cell.x) && cell.y == std::floor(cell.y) && at(cell) != nullptr;
}

Slot& Grid::add(Quorb::Board& board, int x, int y) {
    Slot& slot = m_storage.emplace_back(board, Vec2{static_cast<float>(x), static_cast<float>(y)});
    m_cells[static_cast<std::size_t>(x * m_height + y)] = &slot;
    m_slots.push_back(&slot);
    return slot;
}

// Links each slot with the nearest one in every direction, also across holes. So a column with a hole is
// still one chain.
void Grid::connectNeighbors() {
    const auto link = [this](int x, int y, Slot*& previous, EDirection back, EDirection on) {
        Slot* const slot = at(x, y);
        if (!slot) return;
        if (previous) {
            slot->m_neighborSlots[static_cast<std::size_t>(back)] = previous;
            previous->m_neighborSlots[static_cast<std::size_t>(on)] = slot;
        }
        previous = slot;
    };
    for (int x = 0; x < m_width; ++x) {
        Slot* previous = nullptr;
        for (int y = 0; y < m_height; ++y) link(x, y, previous, EDirection::UP, EDirection::DOWN);
    }
    for (int y = 0; y < m_height; ++y) {
        Slot* previous = nullptr;
        for (int x = 0; x < m_width; ++x) link(x, y, previous, EDirection::LEFT, EDirection::RIGHT);
    }
}

// Portals may form an endless ring, so a chain is followed for at most as many steps as the board has slots.
void Grid::findChains() {
    m_lowest.clear();
    for (Slot* top : m_slots) {
        if (top->neighbor(EDirection::UP)) continue;
        Slot* end = top;
        for (std::size_t steps = 0; end->neighbor(EDirection::DOWN) && steps < m_slots.size(); ++steps)
            end = end->neighbor(EDirection::DOWN);
        m_lowest.push_back(end);
    }
    std::ranges::stable_sort(m_lowest, std::ranges::greater(), [](const Slot* slot) { return slot->x(); });
}

std::vector<Slot*> Grid::byRows() const {
    std::vector<Slot*> rows(m_slots);
    std::ranges::stable_sort(rows, {}, [](const Slot* slot) { return slot->y(); });
    return rows;
}

void Grid::clearVisited() {
    for (Slot* slot : m_slots) slot->m_tmpVisited = false;
}

int Grid::getPieceAmountOnBoard(EPieceType type) const {
    return static_cast<int>(std::ranges::count_if(m_slots,
        [type](const Slot* slot) { return slot->m_filledWith && slot->m_filledWith->m_type == type; }));
}
