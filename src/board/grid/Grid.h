#pragma once

#include "pieces/Slot.h"

#include <deque>
#include <vector>

// The cells of a board. Whole-board walks go column by column, each from the top, unless a rule says otherwise.
class Grid {
public:
    Grid() = default;
    Grid(int width, int height)
        : width_(width), height_(height), cells_(static_cast<std::size_t>(width * height)) {}

    [[nodiscard]] int width() const { return width_; }
    [[nodiscard]] int height() const { return height_; }
    [[nodiscard]] bool contains(int x, int y) const { return x >= 0 && y >= 0 && x < width_ && y < height_; }
    [[nodiscard]] Slot* at(int x, int y) const {  // none for a hole and outside
        return contains(x, y) ? cells_[static_cast<std::size_t>(x * height_ + y)] : nullptr;
    }
    [[nodiscard]] Slot* at(Vec2 cell) const { return at(static_cast<int>(cell.x), static_cast<int>(cell.y)); }
    [[nodiscard]] Slot* atIndex(int index) const;  // x + y * width, as level files name cells
    [[nodiscard]] bool IsValidCell(Vec2 cell) const;

    Slot& add(Quorb::Board& board, int x, int y);
    void connectNeighbors();
    void findChains();  // once portals have joined their columns

    [[nodiscard]] Slots slots() const { return slots_; }    // column by column
    [[nodiscard]] std::vector<Slot*> byRows() const;        // the top row first
    [[nodiscard]] Slots lowest() const { return lowest_; }  // the end of every chain that pieces fall along

    void clearVisited();
    [[nodiscard]] int getPieceAmountOnBoard(EPieceType type) const;  // those that fill a slot

private:
    int width_ = 0;
    int height_ = 0;
    std::deque<Slot> storage_;  // slots stay where they are
    std::vector<Slot*> cells_;
    std::vector<Slot*> slots_;
    std::vector<Slot*> lowest_;
};
