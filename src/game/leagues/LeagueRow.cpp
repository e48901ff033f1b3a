#include "leagues/LeagueRow.h"

namespace {

using enum WhiteboardPredefinedId;

constexpr LeagueRow rows[] = {
    {.event = EventType::BOOSTER,
        .report = "League.",
        .rewardName = "Booster event reward",
        .rewardTaken = LAST_LEAGUE_EVENT_REWARD_RECIEVED,
        .placed = BOOSTER_EVENT_PLACEMENT,
        .list = LB_LBID,
        .earlierId = LB_PLID,
        .place = BOOSTER_EVENT_LEADERBOARD_PLACE,
        .leaderBoard = PopupID::LeaderBoard,
        .reward = PopupID::LeagueCompleteReward,
        .wellDone = PopupID::BoosterEventWellDone,
        .addedPoints = PopupID::LeagueAddedPoints,
        .button = "Assets/Bundles/metagameui/LeaderBoardButton",
        .announcement = "Assets/Bundles/popup/ConcertEvent/BoosterLeaderBoardEventOpen",
        .guide = "Assets/Bundles/popup/LeaderboardGuide",
        .board = "Assets/Bundles/popup/ConcertEvent/BoosterLeaderboardEvent",
        .rows = "Assets/Bundles/popup/ConcertEvent/UserStripeBoosterEvent",
        .prize = "Assets/Bundles/popup/ConcertEvent/LeaderBoardChestRewardBasicLeague",
        .participation = "Assets/Bundles/popup/ConcertEventParticipation"},
    {.event = EventType::RAINBOW,
        .report = "Rainbow.",
        .rewardName = "Rainbow event reward",
        .lastNamedPlace = 4,
        .rewardTaken = LAST_RAINBOW_EVENT_REWARD_RECIEVED,
        .placed = RAINBOW_EVENT_PLACEMENT,
        .list = LB_LBID,
        .earlierId = LB_PLID,
        .place = RAINBOW_EVENT_LEADERBOARD_PLACE,
        .leaderBoard = PopupID::RainbowLeaderBoard,
        .reward = PopupID::RainbowCompleteReward,
        .wellDone = PopupID::RainbowWellDone,
        .addedPoints = PopupID::RainbowAddedPoints,
        .button = "Assets/Bundles/metagameui/RainbowLeaderBoardButton",
        .announcement = "Assets/Bundles/popup/RainbowEvent/RainbowEventOpen",
        .guide = "Assets/Bundles/popup/RainbowLeaderboardGuide",
        .board = "Assets/Bundles/popup/RainbowEvent/RainbowLeaderboardEvent",
        .rows = "Assets/Bundles/popup/RainbowEvent/UserStripeRainbowEvent",
        .prize = "Assets/Bundles/popup/RainbowEvent/RainBowLeaderBoardChestRewardBasicLeague",
        .participation = "Assets/Bundles/popup/RainbowPearlEventParticipation"},
};

}  // namespace

std::span<const LeagueRow> leagueRows() { return rows; }
