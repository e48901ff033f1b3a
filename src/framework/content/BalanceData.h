#pragma once

#include "base/Log.h"
#include "data/Record.h"
#include "design/Level.h"
#include "player/BalanceNames.h"
#include "player/WhiteboardPredefinedId.h"

// The game's tunable numbers, as the balance files hold them.

// Reads a balance text. Returns nothing, and logs it, when the text doesn't fit the model.
template <class Model>
std::optional<Model> balanceFrom(std::string_view text) {
    try {
        return readRecord<Model>(text, "balance");
    } catch (const DataError& error) {
        logError("Failed to load manifest from text:{}, message:{}", text, error.what());
        return std::nullopt;
    }
}

// What things cost, from which level on players can get them, and what a new player starts with.
struct BallanceData : BalanceNames {
    struct AmountByLevel {
        int level = 0;
        int amount = 0;
        RECORD(AmountByLevel, level, amount)
    };
    FileMap<std::string, int> ballanceValues;
    FileMap<std::string, AmountByLevel> levelBallanceData;
    float ComboChibiMultiplier = 1;
    RECORD(BallanceData, ballanceValues, levelBallanceData, ComboChibiMultiplier)
};

// The rewards for a won level: coins and stars by difficulty, and coins for each power-up that is left on the
// board, by its piece type.
struct RewardData {
    static constexpr int WIN_COINS_REWARD = 997, WIN_STARS_REWARD = 1000;
    FileMap<int, int> rewardValues;
    RECORD(RewardData, rewardValues)
};

struct SpecialRewardData {
    FileMap<std::string, FileMap<WhiteboardPredefinedId, int>> SpecialRewards;
    RECORD(SpecialRewardData, SpecialRewards)
};

// The power-ups that a new level has until its author changes them.
struct DefaultPowerUpData {
    std::vector<PowerUp> DefaultPowerUps;
    RECORD(DefaultPowerUpData, DefaultPowerUps)
};

struct StoreContentUpdateData {
    std::vector<std::string> DeveloperUpdateStrings;
    RECORD(StoreContentUpdateData, DeveloperUpdateStrings)
};

struct ClubCostBallanceData {
    int NewClubGold = 0, ClubHelpGold = 0;
    RECORD(ClubCostBallanceData, NewClubGold, ClubHelpGold)
};

// The rewards for the end of each chapter of the story.
struct DayRewardData {
    struct DayReward {
        int gold = 0;
        float money = 0;  // what the reward would cost in the shop
        // Numbers of boosters: `a` double bombs, `b` pearls, `c` pearls with a mega rocket, `d` pickaxes.
        int a = 0, b = 0, c = 0, d = 0;
        RECORD(DayReward, gold, money, a, b, c, d)
    };
    FileMap<int, FileMap<int, DayReward>> questArea;  // by area and chapter
    RECORD(DayRewardData, questArea)
};

// The rewards for coming back each day. The longer a reward wasn't drawn, the likelier it gets.
struct LoyaltyReward {
    float initChanse = 0;
    float increaseChance = 0;
    int id = -1;
    FileMap<WhiteboardPredefinedId, int> rewards;
    RECORD(LoyaltyReward, initChanse, increaseChance, id, rewards)
};
struct LoyaltyRewardData {
    std::vector<LoyaltyReward> dailyRewards, weeklyRewards;
    RECORD(LoyaltyRewardData, dailyRewards, weeklyRewards)
};

// A piece's name, and how the player learns of it when it is new.
struct PieceTutorialData {
    EPieceType pieceType = EPieceType::UNKNOWN;
    std::string InGameName;
    // True: the piece is explained when it first lies on a board. Other pieces have lessons of their own.
    bool BlockerTutorial = false;
    int TutorialLevelNum = -1;
    std::vector<std::string> Texts, Images;
    RECORD(PieceTutorialData, pieceType, InGameName, BlockerTutorial, TutorialLevelNum, Texts, Images)
};

// The offers on the shop's first page, by the player's largest purchase.
struct MiniShopSegmentation {
    float min = 0, max = 0;
    std::vector<std::string> packs, golds;  // ids of products
    RECORD(MiniShopSegmentation, min, max, packs, golds)
};

struct BannedWordsData {
    std::string Language;
    std::vector<std::string> Words;
    RECORD(BannedWordsData, Language, Words)
};

// A group of players, as the back office tells them apart.
struct BOSegment {
    int segmentID = 999;
    std::string description;
    int lastDepositDaysAgoMin = 0, lastDepositDaysAgoMax = 0;
    float lastMedian5DepositsMin = 0, lastMedian5DepositsMax = 0;  // average of the last five purchases
    int daysFromRegistrationMin = 0, daysFromRegistrationMax = 0;
    int minLevel = 0, maxLevel = 20000;
    bool nonDepositor = false;
    RECORD(BOSegment, segmentID, description, lastDepositDaysAgoMin, lastDepositDaysAgoMax,
        lastMedian5DepositsMin, lastMedian5DepositsMax, daysFromRegistrationMin, daysFromRegistrationMax,
        minLevel, maxLevel, nonDepositor)
};
struct SegmentBallanceData {
    std::vector<BOSegment> BOSegments;
    RECORD(SegmentBallanceData, BOSegments)
};
