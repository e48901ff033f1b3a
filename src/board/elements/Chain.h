#pragma once

#include "pieces/Piece.h"

#include <vector>

// A link of a chain. The chain's head lays out its links along the cells that the level names. A link that a
// level places by itself belongs to no chain, and hits do nothing to it.
class ChainLink : public Piece {
public:
    using Piece::Piece;
    [[nodiscard]] bool isPartOfWider() const override { return true; }  // so that no belt carries it away
};

// The cells of the tail, each once, without those that can't hold a link.
std::vector<Slot*> chainCells(const Piece& head, std::span<const Vec2> tail);

// The angle by which a picture that points up has to be turned to point from one cell to another.
float angleTowards(const Slot& from, const Slot& to);
