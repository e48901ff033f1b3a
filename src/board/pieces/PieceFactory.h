#pragma once

#include "catalogue/PieceTypes.h"
#include "fwd.h"

#include <memory>
#include <vector>

// Knows which function makes the pieces of a type. Families add these functions for their types. Types that
// have only a row of rules get a plain piece. A type that nothing makes is an error in the level, not in
// the program.
class PieceFactory {
public:
    using Maker = std::unique_ptr<Piece> (*)(Quorb::Board& board, EPieceType type);

    void add(EPieceType type, Maker maker) { add(type, type, maker); }
    void add(EPieceType first, EPieceType last, Maker maker);
    [[nodiscard]] Maker find(EPieceType type) const;

    // Makes the family when the level has a goal of this type, even if no piece of it is on the board.
    template <class F>
    void addForGoal(EPieceType goal);
    void makeFamiliesFor(Quorb::Board& board, EPieceType goal) const;

private:
    struct GoalFamily {
        EPieceType goal;
        void (*make)(Quorb::Board& board);
    };
    std::vector<Maker> m_makers;  // by type
    std::vector<GoalFamily> m_goalFamilies;
};

// The maker of pieces whose class needs only the board and the type.
template <class P>
std::unique_ptr<Piece> makePiece(Quorb::Board& board, EPieceType type) {
    return std::make_unique<P>(board, type);
}

template <class F>
void PieceFactory::addForGoal(EPieceType goal) {
    m_goalFamilies.push_back({goal, [](auto& board) { board.template family<F>(); }});
}

// The factory with all families, which PieceFactory.cpp lists by name.
const PieceFactory& pieceFactory();
