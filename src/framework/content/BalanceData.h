#pragma once

#include "base/Log.h"
#include "data/Record.h"
#include "level/Level.h"
#include "player/BalanceNames.h"
#include "player/WhiteboardIds.h"

// The game's tunable numbers, as the balance files hold them.

// None, and logged, when the text is no such file.
template <class Model>
std::optional<Model> balanceFrom(std::string_view text) {
    try {
        return readRecord<Model>(text, "balance");
    } catch (const DataError& error) {
        logError("Failed to load manifest from text:{}, message:{}", text, error.what());
        return std::nullopt;
    }
}

// What things cost, from which level on they are to be had, and what a new player starts with.
struct BallanceData : BalanceNames {
    struct AmountByLevel {
        int level = 0;
        int amount = 0;
        static constexpr auto record() {
            return fields(field(&AmountByLevel::level, "level"), field(&AmountByLevel::amount, "amount"));
        }
    };
    FileMap<std::string, int> ballanceValues;
    FileMap<std::string, AmountByLevel> levelBallanceData;
    float ComboChibiMultiplier = 1;
    static constexpr auto record() {
        return fields(field(&BallanceData::ballanceValues, "ballanceValues"),
            field(&BallanceData::levelBallanceData, "levelBallanceData"),
            field(&BallanceData::ComboChibiMultiplier, "ComboChibiMultiplier"));
    }
};

// What a won level pays: coins and stars by difficulty, and coins for each power-up that is left on the board, by its
// piece type.
struct RewardData {
    static constexpr int WIN_COINS_REWARD = 997, WIN_STARS_REWARD = 1000;
    FileMap<int, int> rewardValues;
    static constexpr auto record() { return fields(field(&RewardData::rewardValues, "rewardValues")); }
};

struct SpecialRewardData {
    FileMap<std::string, FileMap<WhiteboardPredefinedId, int>> SpecialRewards;
    static constexpr auto record() {
        return fields(field(&SpecialRewardData::SpecialRewards, "SpecialRewards"));
    }
};

// What new levels say of power-ups until their author says something else.
struct DefaultPowerUpData {
    std::vector<PowerUp> DefaultPowerUps;
    static constexpr auto record() {
        return fields(field(&DefaultPowerUpData::DefaultPowerUps, "DefaultPowerUps"));
    }
};

struct StoreContentUpdateData {
    std::vector<std::string> DeveloperUpdateStrings;
    static constexpr auto record() {
        return fields(field(&StoreContentUpdateData::DeveloperUpdateStrings, "DeveloperUpdateStrings"));
    }
};

struct ClubCostBallanceData {
    int NewClubGold = 0, ClubHelpGold = 0;
    static constexpr auto record() {
        return fields(field(&ClubCostBallanceData::NewClubGold, "NewClubGold"),
            field(&ClubCostBallanceData::ClubHelpGold, "ClubHelpGold"));
    }
};

// What the end of each chapter of the story pays.
struct DayRewardData {
    struct DayReward {
        int gold = 0;
        float money = 0;                 // what that would cost in the shop
        int a = 0, b = 0, c = 0, d = 0;  // two bombs, pearls, pearls with a mega rocket, pickaxes
        static constexpr auto record() {
            using D = DayReward;
            return fields(field(&D::gold, "gold"), field(&D::money, "money"), field(&D::a, "a"),
                field(&D::b, "b"), field(&D::c, "c"), field(&D::d, "d"));
        }
    };
    FileMap<int, FileMap<int, DayReward>> questArea;  // by area and chapter
    static constexpr auto record() { return fields(field(&DayRewardData::questArea, "questArea")); }
};

// What coming back each day pays. The longer something wasn't drawn, the likelier it gets.
struct LoyaltyReward {
    float initChanse = 0;
    float increaseChance = 0;
    int id = -1;
    FileMap<WhiteboardPredefinedId, int> rewards;
    static constexpr auto record() {
        return fields(field(&LoyaltyReward::initChanse, "initChanse"),
            field(&LoyaltyReward::increaseChance, "increaseChance"), field(&LoyaltyReward::id, "id"),
            field(&LoyaltyReward::rewards, "rewards"));
    }
};
struct LoyaltyRewardData {
    std::vector<LoyaltyReward> dailyRewards, weeklyRewards;
    static constexpr auto record() {
        return fields(field(&LoyaltyRewardData::dailyRewards, "dailyRewards"),
            field(&LoyaltyRewardData::weeklyRewards, "weeklyRewards"));
    }
};

// What a piece is called, and what the player is told when it is new.
struct PieceTutorialData {
    EPieceType pieceType = EPieceType::UNKNOWN;
    std::string InGameName;
    bool BlockerTutorial = false;  // told when it first lies on a board; the others have their own lessons
    int TutorialLevelNum = -1;
    std::vector<std::string> Texts, Images;
    static constexpr auto record() {
        using P = PieceTutorialData;
        return fields(field(&P::pieceType, "pieceType"), field(&P::InGameName, "InGameName"),
            field(&P::BlockerTutorial, "BlockerTutorial"), field(&P::TutorialLevelNum, "TutorialLevelNum"),
            field(&P::Texts, "Texts"), field(&P::Images, "Images"));
    }
};

// What the shop's first page offers to players by their largest purchase.
struct MiniShopSegmentation {
    float min = 0, max = 0;
    std::vector<std::string> packs, golds;  // ids of products
    static constexpr auto record() {
        using M = MiniShopSegmentation;
        return fields(field(&M::min, "min"), field(&M::max, "max"), field(&M::packs, "packs"),
            field(&M::golds, "golds"));
    }
};

struct BannedWordsData {
    std::string Language;
    std::vector<std::string> Words;
    static constexpr auto record() {
        return fields(field(&BannedWordsData::Language, "Language"), field(&BannedWordsData::Words, "Words"));
    }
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
    static constexpr auto record() {
        using B = BOSegment;
        return fields(field(&B::segmentID, "segmentID"), field(&B::description, "description"),
            field(&B::lastDepositDaysAgoMin, "lastDepositDaysAgoMin"),
            field(&B::lastDepositDaysAgoMax, "lastDepositDaysAgoMax"),
            field(&B::lastMedian5DepositsMin, "lastMedian5DepositsMin"),
            field(&B::lastMedian5DepositsMax, "lastMedian5DepositsMax"),
            field(&B::daysFromRegistrationMin, "daysFromRegistrationMin"),
            field(&B::daysFromRegistrationMax, "daysFromRegistrationMax"), field(&B::minLevel, "minLevel"),
            field(&B::maxLevel, "maxLevel"), field(&B::nonDepositor, "nonDepositor"));
    }
};
struct SegmentBallanceData {
    std::vector<BOSegment> BOSegments;
    static constexpr auto record() { return fields(field(&SegmentBallanceData::BOSegments, "BOSegments")); }
};
