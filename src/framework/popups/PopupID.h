#pragma once

#include "data/NamedEnum.h"

// The popups that open by themselves, and what each is (`PopupKind.h`). Their order is their
// priority: of several that are due, the lowest comes first.
// clang-format off
#define POPUP_IDS(value) \
    value(None, 0, answer) value(Synchronization, 1, answer) value(RewardUpdate, 2, answer) \
    value(WelcomeBack, 3, answer) value(WatchAdReward, 4, answer) value(LoyaltyPopup, 5, answer) \
    value(LegendaryArenaAddedPoints, 6, points) value(LeagueAddedPoints, 7, points) \
    value(RainbowAddedPoints, 8, points) value(ClubEventAddPoints, 9, points) \
    value(RelicHunterAddPoints, 10, points) value(FlowerAddPoints, 11, points) \
    value(VesperSeaAddedPoints, 12, points) value(SeashellAddPoints, 13, points) \
    value(LegendaryArenaCompleteReward, 14, answer) value(LeagueCompleteReward, 15, answer) \
    value(RainbowCompleteReward, 16, answer) value(ClubCompleteReward, 17, answer) \
    value(RelicHunterReward, 18, answer) value(FlowerReward, 19, answer) \
    value(VesperCavernReward, 20, answer) value(SeashellReward, 21, answer) value(LeaderBoard, 22, answer) \
    value(RainbowLeaderBoard, 23, answer) value(ClubLeaderBoard, 24, answer) \
    value(LegendaryArenaLeaderBoard, 25, answer) value(RelicHunterLeaderboard, 26, answer) \
    value(FlowerLeaderBoard, 27, answer) value(SeashellLeaderBoard, 28, answer) \
    value(SeashellPlacement, 29, answer) value(HappyHourAnnouncement, 30, news) \
    value(VesperSeaChallengesPopup, 31, answer) value(VesperSeaReward, 32, answer) \
    value(VesperSeaIntroPopup, 33, news) value(SpecialEventLeaguePopup, 34, news) \
    value(BoosterEventWellDone, 35, answer) value(SpecialEventRainbowPopup, 36, news) \
    value(RainbowWellDone, 37, answer) value(RelicHunterEventPopup, 38, news) \
    value(RelicHunterOutOfClub, 39, news) value(RelicHunterWellDone, 40, answer) \
    value(RelicHunterEventPlacementReward, 41, answer) value(FlowerEventPopup, 42, news) \
    value(SeashellEventPopup, 43, news) value(SpecialClubEventPopup, 44, news) \
    value(ClubEventPlacementReward, 45, answer) value(ClubEventWellDone, 46, answer) \
    value(SpecialEventLegendaryArenaPopup, 47, news) value(LegendaryWellDone, 48, answer) \
    value(ChallengeAnnouncement, 49, news) value(ClubAnnouncement, 50, news) value(CanvasRateUs, 51, news) \
    value(SpecialEventInfinityPopup, 52, news) value(SpecialEventWinStreakPopup, 53, news) \
    value(SpecialEventInfinity20MarksPopup, 54, news) value(VesperCavernIntroPopup, 55, news) \
    value(Quest, 56, answer) value(AppleOffer, 57, answer) value(GoogleOffer, 58, answer) \
    value(SpecialDeal, 59, answer) value(GoldReward, 60, answer) value(ChallengeNotification, 61, answer) \
    value(AutoSpecialOfferPopup, 62, news)
// clang-format on
NAMED_ENUM(PopupID, int, POPUP_IDS)
