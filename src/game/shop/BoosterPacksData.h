#pragma once

#include "player/Chest.h"

// Packs that aren't sold for money, as the balance of the events lists them.
struct BoosterPacksData {
    struct BoosterPack {
        int Cost = 0;  // coins
        Chest Boosters;
        static constexpr auto record() {
            return fields(field(&BoosterPack::Cost, "Cost"), field(&BoosterPack::Boosters, "Boosters"));
        }
    };
    struct FreePack {
        Chest Boosters;
        static constexpr auto record() { return fields(field(&FreePack::Boosters, "Boosters")); }
    };
    struct ChallengePack {
        int ChallengePoints = 0;
        Chest Boosters;
        static constexpr auto record() {
            return fields(field(&ChallengePack::ChallengePoints, "ChallengePoints"),
                field(&ChallengePack::Boosters, "Boosters"));
        }
    };
    std::vector<BoosterPack> BoosterPacks;
    std::vector<FreePack> FreePacks;
    std::vector<ChallengePack> ChallengePacks;
    static constexpr auto record() {
        using P = BoosterPacksData;
        return fields(field(&P::BoosterPacks, "BoosterPacks"), field(&P::FreePacks, "FreePacks"),
            field(&P::ChallengePacks, "ChallengePacks"));
    }
};

struct EventsBallanceData {
    BoosterPacksData boosterPacksData;
    static constexpr auto record() {
        return fields(field(&EventsBallanceData::boosterPacksData, "boosterPacksData"));
    }
};
