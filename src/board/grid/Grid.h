#pragma once

#include "pieces/Slot.h"

#include <deque>
#include <vector>

// The cells of a board. Whole-board walks go column by column, each from the top, unless a rule
// says otherwise.
class Grid {
public:
    Grid() = default;
    Grid(int width, int height)
        : m_width(width), m_height(height), m_cells(static_cast<std::size_t>(width * height)) {}

    [[nodiscard]] int width() const { return m_width; }
    [[nodiscard]] int height() const { return m_height; }
    [[nodiscard]] bool contains(int x, int y) const {
        return x >= 0 && y >= 0 && x < m_width && y < m_height;
    }
    [[nodiscard]] Slot* at(int x, int y) const {  // null for a hole and outside the board
        return contains(x, y) ? m_cells[static_cast<std::size_t>(x * m_height + y)] : nullptr;
    }
    [[nodiscard]] Slot* at(Vec2 cell) const { return at(static_cast<int>(cell.x), static_cast<int>(cell.y)); }
    [[nodiscard]] Slot* atIndex(int index) const;  // index: x + y * width, as level files name cells
    [[nodiscard]] bool IsValidCell(Vec2 cell) const;

    Slot& add(Quorb::Board& board, int x, int y);
    void connectNeighbors();
    void findChains();  // called after the portals have joined their columns

    [[nodiscard]] Slots slots() const { return m_slots; }  // column by column
    [[nodiscard]] std::vector<Slot*> byRows() const;       // the top row first
    // The lower end of each chain along which pieces fall.
    [[nodiscard]] Slots lowest() const { return m_lowest; }

    void clearVisited();
    [[nodiscard]] int getPieceAmountOnBoard(EPieceType type) const;  // without layers

private:
    int m_width = 0;
    int m_height = 0;
    std::deque<Slot> m_storage;  // a deque, because slots must not move in memory
    std::vector<Slot*> m_cells;
    std::vector<Slot*> m_slots;
    std::vector<Slot*> m_lowest;
};
