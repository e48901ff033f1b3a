#pragma once

#include "player/Chest.h"

// Packs that aren't sold for money, as the balance of the events lists them.
struct BoosterPacksData {
    struct BoosterPack {
        int Cost = 0;  // coins
        Chest Boosters;
        RECORD(BoosterPack, Cost, Boosters)
    };
    struct FreePack {
        Chest Boosters;
        RECORD(FreePack, Boosters)
    };
    struct ChallengePack {
        int ChallengePoints = 0;
        Chest Boosters;
        RECORD(ChallengePack, ChallengePoints, Boosters)
    };
    std::vector<BoosterPack> BoosterPacks;
    std::vector<FreePack> FreePacks;
    std::vector<ChallengePack> ChallengePacks;
    RECORD(BoosterPacksData, BoosterPacks, FreePacks, ChallengePacks)
};

struct EventsBallanceData {
    BoosterPacksData boosterPacksData;
    RECORD(EventsBallanceData, boosterPacksData)
};
