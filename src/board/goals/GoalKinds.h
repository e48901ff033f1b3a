#pragma once

#include "catalogue/PieceTypes.h"

#include <span>
#include <string_view>

// What a level may ask for, as those who make levels call it.
struct GoalKind {
    struct Pieces {  // from one to another, or one alone
        EPieceType first = EPieceType::UNKNOWN, last = EPieceType::UNKNOWN;
    };
    EPieceType goal;
    std::string_view name;
    Pieces counted = {}, also = {}, more = {};  // the pieces on the board that count for it

    [[nodiscard]] bool counts(EPieceType piece) const;
};

std::span<const GoalKind> goalKinds();        // in the order in which players see them
const GoalKind* goalKindOf(EPieceType goal);  // none for what nobody can ask for
