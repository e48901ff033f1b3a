/*
 * Sorts the popups that open by themselves into kinds by two lists of ids. What stands in neither
 * is an answer, so a new PopupID counts as one until it is listed here.
 */
#include "ui/PopupKind.h"

#include "ui/PopupID.h"

#include <algorithm>

PopupKind popupKindOf(PopupID id) {
    using enum PopupID;
    constexpr PopupID points[] = {LegendaryArenaAddedPoints, LeagueAddedPoints, RainbowAddedPoints,
        ClubEventAddPoints, RelicHunterAddPoints, FlowerAddPoints, VesperSeaAddedPoints, SeashellAddPoints};
    // Names alone don't decide: VesperSeaIntroPopup is news, but VesperSeaChallengesPopup, not
    // listed, is an answer.
    constexpr PopupID news[] = {HappyHourAnnouncement, VesperSeaIntroPopup, SpecialEventLeaguePopup,
        SpecialEventRainbowPopup, RelicHunterEventPopup, RelicHunterOutOfClub, FlowerEventPopup,
        SeashellEventPopup, SpecialClubEventPopup, SpecialEventLegendaryArenaPopup, ChallengeAnnouncement,
        ClubAnnouncement, CanvasRateUs, SpecialEventInfinityPopup, SpecialEventWinStreakPopup,
        SpecialEventInfinity20MarksPopup, VesperCavernIntroPopup, AutoSpecialOfferPopup};
    // No id stands in both lists, so the order of the two searches doesn't matter.
    if (std::ranges::find(points, id) != std::end(points)) return PopupKind::points;
    return std::ranges::find(news, id) != std::end(news) ? PopupKind::news : PopupKind::answer;
}
