#pragma once

#include "level/LevelTypes.h"

#include <span>
#include <string_view>

struct PlayerState;

// Everything in which the levels of the island, the arena and the cavern differ, a row for each kind. Some
// members are lists with an entry for each difficulty, from normal on. Their last entry also serves all
// harder levels.
struct LevelKind {
    CoreGameType type;
    std::string_view list;           // file in the levels zip that lists these levels in their order
    WhiteboardPredefinedId current;  // number of the next level
    // The value from which the random order of the levels is drawn. NONE: they are played in the order of
    // the list.
    WhiteboardPredefinedId shuffledBy = WhiteboardPredefinedId::NONE;
    WhiteboardPredefinedId startTime;                      // when the last level was begun
    std::span<const WhiteboardPredefinedId> replays = {};  // count attempts since the last win
    bool winMovesOn = true;  // a win leads to the next level; false: the event decides what comes next
    bool paysCoins = false;
    bool wholeFeast = true;   // false: a win's feast ends with the popup that says that all goals are reached
    bool offersRetry = true;  // after a loss
    bool hidesIsland = true;
    void (*loseOne)(PlayerState& player, bool costs);  // takes a life or a lantern, unless the loss is free

    std::string_view music = {};                 // empty: the level's place and difficulty choose it
    std::string_view display, displayOnTablets;  // templates
    std::span<const std::string_view> beforeLevel = {}, goalsReached = {}, outOfMoves = {}, quit = {};
    std::string_view won;

    [[nodiscard]] static std::string_view byDifficulty(
        std::span<const std::string_view> keys, int difficulty) {
        return keys[std::min(static_cast<std::size_t>(difficulty), keys.size() - 1)];
    }
};

const LevelKind& kindOf(CoreGameType type);
