#pragma once

#include "level/Level.h"

#include <algorithm>

// Reads the text of a level that is to reach players. Throws DataError when nobody could play it: they would refuse the whole
// zip it comes in.
inline Level playableLevel(std::string_view text, std::string_view name) {
    Level level = Level::FromJson(text, name);
    const auto hasCells = [](const auto& column) {
        return std::ranges::any_of(column, [](const auto& cell) { return cell.has_value(); });
    };
    if (!level.slots || std::ranges::none_of(*level.slots, hasCells))
        throw DataError(fmt::format("{}: its board is empty", name));
    return level;
}
