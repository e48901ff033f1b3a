#pragma once

#include "content/ChallengesBallanceData.h"

// The things that a task of the sea's voyage can count. Their numbers are in files, and differ from
// those of the daily tasks.
enum class VesperSeaChallengeActionType {
    CollectTile,
    CollectStars,
    ExplodeBooster,
    CollectGoldFromLevel,
    PlayLevel,
    WinLegendaryLevel,
    Undefined,
};

// A task of the voyage over the sea. Each float on the way has one, or several for different players.
struct VesperSeaChallenge {
    int id = 0;
    int missionStep = 0;  // the float, from 1
    std::string description;
    std::vector<VesperSeaChallengeActionType> actionTypes;  // any of them counts
    TaskPieces pieceTypes, triggers;                        // what counts, and what has to hit it
    int requiredAmount = 0;
    int minLevel = 0, maxLevel = 0;
    bool legendaryOnly = false;  // only for players who have won all levels of the story
    std::string icon;            // the template of the task's picture
    RECORD(VesperSeaChallenge, id, missionStep, description, actionTypes, pieceTypes, triggers,
        requiredAmount, minLevel, maxLevel, legendaryOnly, icon)
};
struct VesperSeaChallengesBallanceData {
    std::vector<VesperSeaChallenge> Challenges;
    RECORD(VesperSeaChallengesBallanceData, Challenges)
};
