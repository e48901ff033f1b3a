#pragma once

#include <string_view>

// What has happened to goods, as the back office counts it.
enum class ActionId {
    None = 0,  // nothing to report
    Receive = 1,
    Purchase = 3,
    PurchaseBonus = 4,
    SendLives = 5,
    SelectPreLevel = 6,
    Reward = 8,
    Refill = 9,
    Deposit = 15,
    Activate = 34,
    SendRequest = 35,
    ReceiveRequest = 36,
    SendLanterns = 37,
    SendLanternsRequest = 38,
};

// Where goods came from or went to, as the back office numbers it.
enum class MovementSource {
    Unknown = 0,  // wherever the player is just now
    GameLevels = 1,
    Quests = 2,
    ArtSelection = 3,
    RewardVideo = 4,
    LivePurchase = 5,
    ArtSelectionChange = 6,
    LiveGift = 7,
    Event = 10,
    ChapterReward = 11,
    VersionUpdate = 12,
    CompleteTutorial = 13,
    FirstGold = 14,
    ChallengeReward = 16,
};

// Why coins or goods change hands. Whoever moves them names one of the list below.
struct Reason {
    std::string_view told;  // the reason's name in reports on money; "{}" stands for `MoveReason::of`
    ActionId action;
    MovementSource source = MovementSource::Unknown;
    // Replaces `told` in reports on money that the player pays. Empty: `told` is used there, too.
    std::string_view spent = {};
};

namespace Reasons {
using enum ActionId;
using enum MovementSource;

// Levels
inline constexpr Reason levelWon{"Level win", Reward, GameLevels};
inline constexpr Reason boosterUsed{"Booster used", None};
inline constexpr Reason boosterUnlocked{"Booster unlocked", Reward, CompleteTutorial};
inline constexpr Reason moreMoves{"Out of Moves", Purchase};
inline constexpr Reason giftWithMoves{"Out of Moves", PurchaseBonus};

// The story
inline constexpr Reason questStep{"Quest {}", None, Quests};
inline constexpr Reason questReward{"Quest reward", Reward, Quests};
inline constexpr Reason chapterEnded{"End chapter reward", Reward, ChapterReward};

// Bought
inline constexpr Reason forMoney{"Bank purchase", Deposit};
inline constexpr Reason item{"Product ID: {}", Purchase};
inline constexpr Reason livesInClub{"Refill Lives", Purchase};
inline constexpr Reason lanterns{"Refill Lanterns", Purchase};
inline constexpr Reason look{"Skin Pay", Purchase, ArtSelectionChange};
inline constexpr Reason boosterPack{"booster pack", Purchase};
inline constexpr Reason freePack{"booster pack", Receive};
inline constexpr Reason challengePack{"Challenge pack booster", Purchase, Unknown, "Shop"};
inline constexpr Reason packBeforeLevel{"Challenge booster collect", Purchase, Unknown, "IntroLevel"};

// Clubs and friends
inline constexpr Reason clubFounded{"Create Club", Purchase};
inline constexpr Reason clubNotFounded{"Create Club refund", None};
inline constexpr Reason clubJoined{"Join club reward", Reward};
inline constexpr Reason clubHelped{"Club help reward", Reward};
inline constexpr Reason friendsGift{"Gift of a friend", Receive, LiveGift};
inline constexpr Reason friendsInvited{"Facebook Login", Reward};

// Gifts, videos and daily tasks
inline constexpr Reason signedIn{"Connect facebook reward", Reward};
inline constexpr Reason updated{"Update reward", Reward, VersionUpdate};
inline constexpr Reason cameBack{"Welcome back reward", Reward};
inline constexpr Reason dailyGift{"Daily gift", Reward};
inline constexpr Reason videoWatched{"Watchadd reward", Reward, RewardVideo};
inline constexpr Reason taskDone{"Challenge reward", Reward, ChallengeReward};

// Live events
inline constexpr Reason eventChest{"Event chest reward", Reward, Event};
inline constexpr Reason listEntered{"Event placement reward", Reward, Event};
inline constexpr Reason boosterLeague{"Booster event reward", Reward, Event};
inline constexpr Reason rainbow{"Rainbow event reward", Reward, Event};
inline constexpr Reason arena{"Legendary event reward", Reward, Event};
inline constexpr Reason clubChest{"Club chest event reward", Reward, Event};
inline constexpr Reason relicRush{"Rozod Ididev event reward", Reward, Event};
inline constexpr Reason flowers{"Flower event reward", Reward, Event};
inline constexpr Reason seashells{"SeaShell event reward", Reward, Event};
inline constexpr Reason cavern{"Vesper Cavern event reward", Reward, Event};
inline constexpr Reason sea{"Vesper Sea event reward", Reward, Event};
}  // namespace Reasons
