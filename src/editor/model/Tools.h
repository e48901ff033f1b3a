#pragma once

#include "catalogue/PieceTypes.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

// What one draws with. A tool goes by a name: one of those below, that of a piece type, or
// "PINMAP3_2" for the map PINMAP3 with two pins. The empty name is an empty hand.
namespace tools {

inline constexpr std::string_view slot = "Slot", boosterBlock = "BoosterBlock", clear = "ClearSlotContent",
                                  portal = "Portal", conveyor = "Conveyor", connect = "Connect",
                                  blanket = "Blanket", hive = "hive", banana = "banana";

// A button of the desk. Several kinds of one thing have one button; the kinds then lie in the hand.
struct Family {
    std::string_view group;  // heading over the first family of the group
    std::string_view name;
    EPieceType first, last = EPieceType::UNKNOWN;  // a range of piece types, or `first` alone
    std::span<const EPieceType> others = {};       // more types, which don't follow each other
    std::string_view tool = {};                    // of a family that lays no piece
    char key = 0;
    std::string_view picture = {};  // of a family that lays no piece
    std::string_view use = "left places, right removes";
};
std::span<const Family> families();
[[nodiscard]] std::vector<std::string> kindsOf(const Family& family);  // names of tools

// The piece that a tool lays; UNKNOWN for a tool that lays none. A map also has its pins, as a
// level file has them.
struct Laid {
    EPieceType type = EPieceType::UNKNOWN;
    int pins = 0;
};
[[nodiscard]] Laid stringToEPieceType(std::string_view tool);

}  // namespace tools
