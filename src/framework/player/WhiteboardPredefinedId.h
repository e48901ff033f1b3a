#pragma once

#include "data/NamedEnum.h"

// The keys of the player's state that code knows by name. The name is what files and servers hold,
// misspellings included; the number is only for passing around.
//
// This file has only the keys that all of the game asks for, because each change here rebuilds half of it.
// All others stand in the lists of `player/ids`, as constants of this type. A new one takes the next free
// number, which WhiteboardPredefinedId.cpp checks.
// clang-format off
#define COMMON_IDS(value) \
    value(NONE, 0) value(CURRENT_LEVEL, 1) value(COINS, 4) value(STARS, 5) value(LIVES, 7) \
    value(PICKAXE_COUNT, 16) value(QUEST_AREA, 18) value(QUEST_DAY, 19) value(INFINITIVE_LIVES, 47) \
    value(LAST_COMPLETED_QUEST_ID, 91)
// clang-format on
enum class WhiteboardPredefinedId : int { COMMON_IDS(NAMED_ENUM_VALUE) };

#define WHITEBOARD_ID(name, number) inline constexpr WhiteboardPredefinedId name{number};

// The keys of all lists, by number.
std::span<const EnumEntry<WhiteboardPredefinedId>> enumEntries(WhiteboardPredefinedId);
