#pragma once

#include "catalogue/PieceTypes.h"
#include "data/Record.h"

#include <algorithm>
#include <string>
#include <vector>

// The things that a daily task can count. Their numbers are in files and in the player's state.
enum class ChallengeActionType {
    CollectTile,
    CollectRemainingMoves,
    WinLevelFromFirstTry,
    WinLevel,
    CollectStars,
    ExplodeBooster,
    RainbowPearlCombo,
    CollectTilesWithBooster,
    CollectGoldFromLevel,
    SpendStars,
    CompleteQuest,
    RecieveLives,
    SendLives,
    Tutorial,  // counts nothing: the task is done from the beginning
    RecieveLanterns,
    SendLanterns,
    Undefined,
};

// The pieces that count for a task. Without a list, all pieces do.
using TaskPieces = std::optional<std::vector<EPieceType>>;
[[nodiscard]] inline bool counts(const TaskPieces& pieces, EPieceType piece) {
    return !pieces || std::ranges::find(*pieces, piece) != pieces->end();
}

// The template of a task's picture.
[[nodiscard]] inline std::string taskPicture(const std::string& icon) {
    return "Assets/Bundles/popup/Challenges/ChallengesIcons/" + icon;
}

// The daily tasks. Their order has an influence on which one is drawn.
struct ChallengesBallanceData {
    struct Challenge {
        int id = 0;
        std::string description;
        ChallengeActionType actionType{};
        TaskPieces pieceTypes, triggers;  // what counts, and what has to hit it
        int requiredAmount = 0;
        int group = 0;  // two tasks of one group never follow each other; -1: the task is never drawn
        int goldReward = 0, challengePoints = 0;
        int minLevel = 0, maxLevel = 0;
        int setNumber = 0;  // 1: only as the day's first task, 2: only as its second...; 0: at any place
        std::string icon;   // the template of the task's picture
        RECORD(Challenge, id, description, actionType, pieceTypes, triggers, requiredAmount, group,
            goldReward, challengePoints, minLevel, maxLevel, setNumber, icon)
    };
    std::vector<Challenge> Challenges;
    RECORD(ChallengesBallanceData, Challenges)
};
