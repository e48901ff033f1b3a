#pragma once

#include "catalogue/PieceTypes.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

// The tools for editing the board. Each has a name: one of those below, the name of a piece type, or
// "PINMAP3_2" for the map PINMAP3 with two pins. An empty name means that no tool is chosen.
namespace tools {

inline constexpr std::string_view slot = "Slot", boosterBlock = "BoosterBlock", clear = "ClearSlotContent",
                                  portal = "Portal", conveyor = "Conveyor", connect = "Connect",
                                  blanket = "Blanket", hive = "hive", banana = "banana";

// A button for a tool. Several kinds of one thing share a button; after a press, the kinds are shown to
// choose from.
struct Family {
    std::string_view group;  // the heading; only the first family of a group has one
    std::string_view name;
    EPieceType first, last = EPieceType::UNKNOWN;  // a range of piece types, or `first` alone
    std::span<const EPieceType> others = {};       // more types, which don't follow each other
    std::string_view tool = {};                    // the tool of a family that isn't a piece
    char key = 0;
    std::string_view picture = {};  // the picture of a family that isn't a piece
    std::string_view use = "left places, right removes";
};
std::span<const Family> families();
[[nodiscard]] std::vector<std::string> kindsOf(const Family& family);  // names of tools

// The piece that a tool places, or UNKNOWN. `pins` is the code for the pins of a map, as in a level file.
struct Laid {
    EPieceType type = EPieceType::UNKNOWN;
    int pins = 0;
};
[[nodiscard]] Laid stringToEPieceType(std::string_view tool);

}  // namespace tools
