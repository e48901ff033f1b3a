#pragma once

#include "catalogue/PieceTypes.h"
#include "fwd.h"

#include <array>
#include <memory>

// Which family makes the pieces of a type. A type that nobody makes is an error in the level, not in the program.
class PieceFactory {
public:
    using Maker = std::unique_ptr<Piece> (*)(Quorb::Board& board, EPieceType type);

    void add(EPieceType type, Maker maker) { add(type, type, maker); }
    void add(EPieceType first, EPieceType last, Maker maker);
    [[nodiscard]] Maker find(EPieceType type) const;

private:
    std::array<Maker, pieceTypeCount> m_makers{};
};

// The maker of pieces whose class does all by itself.
template <class P>
std::unique_ptr<Piece> makePiece(Quorb::Board& board, EPieceType type) {
    return std::make_unique<P>(board, type);
}

// All families, each listed by name in PieceFactory.cpp.
const PieceFactory& pieceFactory();
