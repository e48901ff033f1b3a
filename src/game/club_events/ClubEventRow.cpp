#include "club_events/ClubEventRow.h"

namespace {

using enum WhiteboardPredefinedId;

constexpr ClubEventRow rows[] = {
    {.list = {.event = EventType::CLUB_EVENT,
         .leagues = false,
         .giftOnEntry = false,
         .rewardTaken = LAST_CLUB_EVENT_REWARD_RECIEVED,
         .place = CLUB_CHEST_EVENT_LEADERBOARD_PLACE,
         .leaderBoard = PopupID::ClubLeaderBoard,
         .reward = PopupID::ClubCompleteReward,
         .wellDone = PopupID::ClubEventWellDone,
         .addedPoints = PopupID::ClubEventAddPoints,
         .button = "Assets/Bundles/metagameui/ClubChesEventButton",
         .announcement = "Assets/Bundles/popup/Club/ClubEvent/ClubChestEventOpen",
         .guide = "Assets/Bundles/popup/Club/ClubEvent/ClubChestEventGuide",
         .board = "Assets/Bundles/popup/Club/ClubEvent/ClubChestEvent",
         .rows = "Assets/Bundles/popup/Club/ClubEvent/ClubUserChestEvent",
         .prize = "Assets/Bundles/popup/Club/ClubEvent/Reward/ClubChestRewardBasicAll",
         .participation = "Assets/Bundles/popup/Club/ClubEvent/Reward/ClubChestRewardComplimenaryAll"},
        .outOfClub = "Assets/Bundles/popup/Club/ClubEvent/OutOfClubChestEvent",
        .leaving = "Assets/Bundles/popup/Club/ClubEvent/LeaveClubChest"},
};

}  // namespace

std::span<const ClubEventRow> clubEventRows() { return rows; }
