#pragma once

#include "data/Record.h"

#include <string>
#include <vector>

// Notifications for players who are away, by occasion.

// Which players get a notification. Exist: only those who have named their seal. Missing: only those
// who haven't.
enum class SealExistence { Ignore, Exist, Missing };

struct Notification {
    struct Background {
        int r = 255, g = 0, b = 0, a = 255;
        RECORD(Background, r, g, b, a)
    };
    int id = 0;  // the notification has the same id on the device
    // Of several notifications of one group in the same half of a day, the one with the lowest number
    // is sent.
    int priority = 0;
    std::string text, title, group_name;
    Background bgColor;
    int sealExistence = 0;
    std::optional<std::vector<int>> triggerIds;  // the challenges that it is about
    RECORD(Notification, id, priority, text, title, group_name, bgColor, sealExistence, triggerIds)
};

struct LocalNotificationsData {
    using List = std::vector<Notification>;
    FileMap<int, List> stopPlayNotifications;  // by days of absence
    List livesFullNotification, lanternsFullNotification, WinStreakEventStart, WinStreakEventAboutToEnd,
        InfiniteLifeEventStart, InfiniteLifeEventAboutToEnd, DailySpinAvailable, BoosterLeagueEventStart,
        BoosterLeagueEventEnd, RainbowLeagueEventStart, RainbowLeagueEventEnd, ClubChestEventStart,
        ClubChestEventEnd, VesperCavernEventStart, VesperCavernEventAbountToEnd, SeashellEventStart,
        SeashellEventAbountToEnd, VesperSeaEventStart, VesperSeaEventAbountToEnd,
        Marks20InfiniteLifeEventStart, Marks20InfiniteLifeEventAboutToEnd, RelicHunterEventStart,
        RelicHunterEventEnd, Challenges, SpecialOffer;
    int MaxNotificationID = 70;

    RECORD(LocalNotificationsData, stopPlayNotifications, livesFullNotification, lanternsFullNotification,
        WinStreakEventStart, WinStreakEventAboutToEnd, InfiniteLifeEventStart, InfiniteLifeEventAboutToEnd,
        DailySpinAvailable, BoosterLeagueEventStart, BoosterLeagueEventEnd, RainbowLeagueEventStart,
        RainbowLeagueEventEnd, ClubChestEventStart, ClubChestEventEnd, VesperCavernEventStart,
        VesperCavernEventAbountToEnd, SeashellEventStart, SeashellEventAbountToEnd, VesperSeaEventStart,
        VesperSeaEventAbountToEnd, Marks20InfiniteLifeEventStart, Marks20InfiniteLifeEventAboutToEnd,
        RelicHunterEventStart, RelicHunterEventEnd, Challenges, SpecialOffer, MaxNotificationID)
};
