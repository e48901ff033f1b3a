#pragma once

#include "pieces/Piece.h"

#include <vector>

// A link of a chain. The chain's head lays it out along the cells that the level names; one that a level puts anywhere
// else belongs to nobody, and nothing happens to it.
class ChainLink : public Piece {
public:
    using Piece::Piece;
    [[nodiscard]] bool isPartOfWider() const override { return true; }  // no belt takes it out of its chain
};

// The cells of the tail, each once, without those that can't hold a link.
std::vector<Slot*> chainCells(const Piece& head, std::span<const Vec2> tail);

// How far something that looks up turns to look from one cell to another.
float angleTowards(const Slot& from, const Slot& to);
