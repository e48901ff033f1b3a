#pragma once

#include "data/NamedEnum.h"

// The popups that open by themselves. Their order is their priority: of several that are due, the lowest comes first.
// clang-format off
#define POPUP_IDS(value) \
    value(None, 0) value(Synchronization, 1) value(RewardUpdate, 2) value(WelcomeBack, 3) \
    value(WatchAdReward, 4) value(LoyaltyPopup, 5) value(LegendaryArenaAddedPoints, 6) \
    value(LeagueAddedPoints, 7) value(RainbowAddedPoints, 8) value(ClubEventAddPoints, 9) \
    value(RelicHunterAddPoints, 10) value(FlowerAddPoints, 11) value(VesperSeaAddedPoints, 12) \
    value(SeashellAddPoints, 13) value(LegendaryArenaCompleteReward, 14) \
    value(LeagueCompleteReward, 15) value(RainbowCompleteReward, 16) value(ClubCompleteReward, 17) \
    value(RelicHunterReward, 18) value(FlowerReward, 19) value(VesperCavernReward, 20) \
    value(SeashellReward, 21) value(LeaderBoard, 22) value(RainbowLeaderBoard, 23) \
    value(ClubLeaderBoard, 24) value(LegendaryArenaLeaderBoard, 25) value(RelicHunterLeaderboard, 26) \
    value(FlowerLeaderBoard, 27) value(SeashellLeaderBoard, 28) value(SeashellPlacement, 29) \
    value(HappyHourAnnouncement, 30) value(VesperSeaChallengesPopup, 31) value(VesperSeaReward, 32) \
    value(VesperSeaIntroPopup, 33) value(SpecialEventLeaguePopup, 34) value(BoosterEventWellDone, 35) \
    value(SpecialEventRainbowPopup, 36) value(RainbowWellDone, 37) value(RelicHunterEventPopup, 38) \
    value(RelicHunterOutOfClub, 39) value(RelicHunterWellDone, 40) \
    value(RelicHunterEventPlacementReward, 41) value(FlowerEventPopup, 42) \
    value(SeashellEventPopup, 43) value(SpecialClubEventPopup, 44) value(ClubEventPlacementReward, 45) \
    value(ClubEventWellDone, 46) value(SpecialEventLegendaryArenaPopup, 47) \
    value(LegendaryWellDone, 48) value(ChallengeAnnouncement, 49) value(ClubAnnouncement, 50) \
    value(CanvasRateUs, 51) value(SpecialEventInfinityPopup, 52) value(SpecialEventWinStreakPopup, 53) \
    value(SpecialEventInfinity20MarksPopup, 54) value(VesperCavernIntroPopup, 55) value(Quest, 56) \
    value(AppleOffer, 57) value(GoogleOffer, 58) value(SpecialDeal, 59) value(GoldReward, 60) \
    value(ChallengeNotification, 61) value(AutoSpecialOfferPopup, 62)
// clang-format on
NAMED_ENUM(PopupID, int, POPUP_IDS)
