#pragma once

#include "catalogue/PieceTypes.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

// What one draws with. A tool goes by a name: one of those below, that of a piece type, or "PINMAP3_2" for the third map
// with two pins. The empty name is an empty hand.
namespace tools {

inline constexpr std::string_view slot = "Slot", boosterBlock = "BoosterBlock", clear = "ClearSlotContent",
                                  portal = "Portal", conveyor = "Conveyor", connect = "Connect",
                                  blanket = "Blanket", hive = "hive", banana = "banana";

// Several kinds of one thing have one button; the kinds then lie in the hand.
struct Family {
    std::string_view group;  // above the first of its kind
    std::string_view name;
    EPieceType first, last = EPieceType::UNKNOWN;  // its kinds, from one to another, or one alone
    std::span<const EPieceType> others = {};       // more of them, which don't follow each other
    std::string_view tool = {};                    // it lays no piece
    char key = 0;
    std::string_view picture = {};  // where it lays no piece
    std::string_view use = "left places, right removes";
};
std::span<const Family> families();
[[nodiscard]] std::vector<std::string> kindsOf(const Family& family);  // names of tools

// The piece that a tool lays; UNKNOWN for another one. For a map also its pins, as a level file has them.
struct Laid {
    EPieceType type = EPieceType::UNKNOWN;
    int pins = 0;
};
[[nodiscard]] Laid stringToEPieceType(std::string_view tool);

}  // namespace tools
