#pragma once

#include "data/Record.h"

#include <string>
#include <vector>

// What the game may tell a player who is away, by the occasion.

enum class SealExistence { Ignore, Exist, Missing };  // only while the seal has a name, or has none

struct Notification {
    struct Background {
        int r = 255, g = 0, b = 0, a = 255;
        static constexpr auto record() {
            using B = Background;
            return fields(field(&B::r, "r"), field(&B::g, "g"), field(&B::b, "b"), field(&B::a, "a"));
        }
    };
    int id = 0;        // also that of the notification on the device
    int priority = 0;  // the lower one wins where two want the same half of a day
    std::string text, title, group_name;
    Background bgColor;
    int sealExistence = 0;
    std::optional<std::vector<int>> triggerIds;  // challenges that it is about
    static constexpr auto record() {
        using N = Notification;
        return fields(field(&N::id, "id"), field(&N::priority, "priority"), field(&N::text, "text"),
            field(&N::title, "title"), field(&N::group_name, "group_name"), field(&N::bgColor, "bgColor"),
            field(&N::sealExistence, "sealExistence"), field(&N::triggerIds, "triggerIds"));
    }
};

struct LocalNotificationsData {
    using List = std::vector<Notification>;
    FileMap<int, List> stopPlayNotifications;  // by days
    List livesFullNotification, lanternsFullNotification, WinStreakEventStart, WinStreakEventAboutToEnd,
        InfiniteLifeEventStart, InfiniteLifeEventAboutToEnd, DailySpinAvailable, BoosterLeagueEventStart,
        BoosterLeagueEventEnd, RainbowLeagueEventStart, RainbowLeagueEventEnd, ClubChestEventStart,
        ClubChestEventEnd, VesperCavernEventStart, VesperCavernEventAbountToEnd, SeashellEventStart,
        SeashellEventAbountToEnd, VesperSeaEventStart, VesperSeaEventAbountToEnd,
        Marks20InfiniteLifeEventStart, Marks20InfiniteLifeEventAboutToEnd, RelicHunterEventStart,
        RelicHunterEventEnd, Challenges, SpecialOffer;
    int MaxNotificationID = 70;

    static constexpr auto record() {
        using D = LocalNotificationsData;
#define LIST(name) field(&D::name, #name)
        return fields(LIST(stopPlayNotifications), LIST(livesFullNotification),
            LIST(lanternsFullNotification), LIST(WinStreakEventStart), LIST(WinStreakEventAboutToEnd),
            LIST(InfiniteLifeEventStart), LIST(InfiniteLifeEventAboutToEnd), LIST(DailySpinAvailable),
            LIST(BoosterLeagueEventStart), LIST(BoosterLeagueEventEnd), LIST(RainbowLeagueEventStart),
            LIST(RainbowLeagueEventEnd), LIST(ClubChestEventStart), LIST(ClubChestEventEnd),
            LIST(VesperCavernEventStart), LIST(VesperCavernEventAbountToEnd), LIST(SeashellEventStart),
            LIST(SeashellEventAbountToEnd), LIST(VesperSeaEventStart), LIST(VesperSeaEventAbountToEnd),
            LIST(Marks20InfiniteLifeEventStart), LIST(Marks20InfiniteLifeEventAboutToEnd),
            LIST(RelicHunterEventStart), LIST(RelicHunterEventEnd), LIST(Challenges), LIST(SpecialOffer),
            LIST(MaxNotificationID));
#undef LIST
    }
};
