#pragma once

#include "level/LevelTypes.h"

#include <span>
#include <string_view>

struct PlayerState;

// Everything in which the levels of the island, the arena and the cavern differ, a row for each
// kind. Lists that depend on the difficulty begin with normal; the last entry also serves all that
// is harder.
struct LevelKind {
    CoreGameType type;
    std::string_view list;           // member of the levels zip that names them in their order
    WhiteboardPredefinedId current;  // the one to play next
    // The value from which their order is drawn; NONE: they come as they are listed.
    WhiteboardPredefinedId shuffledBy = WhiteboardPredefinedId::NONE;
    WhiteboardPredefinedId startTime;                      // when the last one was begun
    std::span<const WhiteboardPredefinedId> replays = {};  // count attempts since the last win
    bool winMovesOn = true;  // false: whoever runs these levels decides what comes next
    bool paysCoins = false;
    bool offersRetry = true;  // after a loss
    bool hidesIsland = true;
    void (*loseOne)(PlayerState& player, bool costs);  // a loss, which may be free

    std::string_view music = {};                 // empty: the music of its place, or of hard levels
    std::string_view display, displayOnTablets;  // templates
    std::span<const std::string_view> beforeLevel = {}, goalsReached = {}, outOfMoves = {}, quit = {};
    std::string_view won;

    [[nodiscard]] static std::string_view byDifficulty(
        std::span<const std::string_view> keys, int difficulty) {
        return keys[std::min(static_cast<std::size_t>(difficulty), keys.size() - 1)];
    }
};

const LevelKind& kindOf(CoreGameType type);
