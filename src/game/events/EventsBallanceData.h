#pragma once

#include "catalogue/PieceTypes.h"
#include "events/EventTypes.h"
#include "player/Chest.h"

// What live events count and what they give.
struct EventsBallanceData {
    using ChestList = std::vector<Chest>;

    // Prizes for a list of players. A chest's `requiredValue` is the place for which it is given.
    struct TournamentEventData {
        std::vector<ChestList> RewardChests = std::vector<ChestList>(1);  // one list, or one for each league
        // For places without a chest of their own.
        Chest ParticipantChest;
        Chest PlacementChest;  // for reaching the score that brings a player into the list
        RECORD(TournamentEventData, RewardChests, ParticipantChest, PlacementChest)

        [[nodiscard]] const Chest& getTournamentRewardChest(int position, std::size_t list) const;
    };
    struct TournamentEventsData {
        FileMap<EPieceType, int> PowerUpPoints;  // for each one that goes off
        FileMap<EventType, TournamentEventData> tournamentEventsData;
        RECORD(TournamentEventsData, PowerUpPoints, tournamentEventsData)
    };
    struct ClubChestData {
        int requiredValue = 0;  // keys of the whole club
        TournamentEventData tournamentEventData;
        RECORD(ClubChestData, requiredValue, tournamentEventData)
    };
    struct ClubData {
        Chest complimentaryChest;
        std::vector<ClubChestData> clubChestData;  // the smallest first
        RECORD(ClubData, complimentaryChest, clubChestData)

        [[nodiscard]] int GetClubRewardChestIndex(int clubKeys) const;  // -1: none is reached
        [[nodiscard]] int GetClubChestMaxValue() const;
        // The chest's keys as a fraction of those of the last chest.
        [[nodiscard]] float GetClubChestRatio(std::size_t chest) const;
    };
    struct BoosterLeagueData {
        FileMap<int, int> boosterLeaguePointsByDifficulty;
        RECORD(BoosterLeagueData, boosterLeaguePointsByDifficulty)
    };
    struct RainbowPearlData {
        FileMap<int, int> rainbowPearlPointsByDifficulty;
        RECORD(RainbowPearlData, rainbowPearlPointsByDifficulty)
    };
    struct ClubEventData {
        FileMap<int, int> pointsByDifficulty;   // of a won level
        FileMap<EPieceType, int> pointsByType;  // for each power-up that goes off
        RECORD(ClubEventData, pointsByDifficulty, pointsByType)
    };
    struct BoosterPack {
        int Cost = -1;  // -1: none is written, which isn't the same as free
        Chest Boosters;
        RECORD(BoosterPack, Cost, Boosters)
    };
    struct FreePack {
        Chest Boosters;
        RECORD(FreePack, Boosters)
    };
    struct ChallengePack {
        int ChallengePoints = -1;  // as above
        Chest Boosters;
        RECORD(ChallengePack, ChallengePoints, Boosters)
    };
    struct BoosterPacksData {
        std::vector<BoosterPack> BoosterPacks;
        std::vector<FreePack> FreePacks;
        std::vector<ChallengePack> ChallengePacks;
        RECORD(BoosterPacksData, BoosterPacks, FreePacks, ChallengePacks)
    };

    // Prizes for clubs that compete. `RewardChests` has a list for each of the first three clubs. In these
    // lists a chest's `requiredValue` is the first place of the group of members who get it: 1, 11 or 21. A
    // place without a chest brings no reward.
    struct ClubRewardData {
        ChestList ParticipationRewardChests;  // by the club's place
        std::array<ChestList, 3> RewardChests;
        RECORD(ClubRewardData, ParticipationRewardChests, RewardChests)

        [[nodiscard]] Chest getTournamentRewardChest(int position, int place) const;
        [[nodiscard]] Chest getParticipationRewardChest(int position) const;
    };
    struct RelicHunterRewardData : ClubRewardData {
        FileMap<ScoreRelic, int> RelicPoints;
        static constexpr auto record() {
            return fields(
                fieldsOf<ClubRewardData>(), field(&RelicHunterRewardData::RelicPoints, "RelicPoints"));
        }
        [[nodiscard]] int getRelicPoints(ScoreRelic relic) const;
    };
    using FlowerRewardData = ClubRewardData;
    struct SeashellRewardData {
        Chest ParticipationRewardChest;
        ChestList RewardChests;  // by the club's place
        RECORD(SeashellRewardData, ParticipationRewardChest, RewardChests)

        [[nodiscard]] const Chest& GetTournamentRewardChest(int clubPosition) const;
    };
    struct ChallengesData {
        int ChallengePointsLimit = 0, DailyChallengesLimit = 0, ChallengesCoolDownSec = 0;
        RECORD(ChallengesData, ChallengePointsLimit, DailyChallengesLimit, ChallengesCoolDownSec)
    };

    FileMap<EventType, ChestList> Chests;  // `requiredValue`: the progress at which the chest opens
    TournamentEventsData tournamentEventsData;
    ClubData clubData;
    BoosterLeagueData boosterLeagueData;
    RainbowPearlData rainbowPearlData;
    ClubEventData clubEventData, flowerEventData;
    BoosterPacksData boosterPacksData;
    RelicHunterRewardData relicHunterRewardData;
    FlowerRewardData flowerRewardData;
    ChallengesData challengesData;
    SeashellRewardData seashellRewardData;
    RECORD(EventsBallanceData, Chests, tournamentEventsData, clubData, boosterLeagueData, rainbowPearlData,
        clubEventData, flowerEventData, boosterPacksData, relicHunterRewardData, flowerRewardData,
        challengesData, seashellRewardData)
};

// The level, or the quest, from which on a player can take part in an event.
struct GameEventsBallanceData {
    FileMap<EventType, int> EventsFromLevel, EventsFromQuest;
    RECORD(GameEventsBallanceData, EventsFromLevel, EventsFromQuest)
};

// What stands on the island while an event runs.
struct GameEventsMetaGameBallanceData {
    struct EventMetaGameItem {
        std::string metaGameItemID;  // the thing on the island beside which it stands
        std::string eventAsset;
        RECORD(EventMetaGameItem, metaGameItemID, eventAsset)
    };
    FileMap<EventType, EventMetaGameItem> EventItems;
    RECORD(GameEventsMetaGameBallanceData, EventItems)
};
