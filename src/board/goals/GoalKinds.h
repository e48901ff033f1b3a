#pragma once

#include "catalogue/PieceTypes.h"

#include <span>
#include <string_view>

// A goal that a level may have, with the name that level designers use.
struct GoalKind {
    struct Pieces {  // a range of types, or `first` alone
        EPieceType first = EPieceType::UNKNOWN, last = EPieceType::UNKNOWN;
    };
    EPieceType goal;
    std::string_view name;
    Pieces counted = {}, also = {}, more = {};  // the pieces on the board that count for the goal

    [[nodiscard]] bool counts(EPieceType piece) const;
};

std::span<const GoalKind> goalKinds();        // in the order in which the editor lists and saves them
const GoalKind* goalKindOf(EPieceType goal);  // null for a type that isn't listed
