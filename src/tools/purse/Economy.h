#pragma once

#include "content/BalanceData.h"
#include "content/ChallengesBallanceData.h"
#include "events/EventsBallanceData.h"
#include "events/EventsScheduleData.h"
#include "files/Files.h"
#include "refill/EmitController.h"

// Things that a player gets at once. All kinds of boosters count alike. Things that last for some time
// aren't counted.
struct Goods {
    int coins = 0, boosters = 0;
};

// The game's rewards and prices, and the levels at which features open. They are read from a folder of
// balance sheets, with the same code as in the content build and in the game. So a changed balance is
// measured as players will get it.
class Economy {
public:
    explicit Economy(const Path& balance);  // throws DataError for sheets that the content build would refuse

    [[nodiscard]] int price(std::string_view what) const {
        return m_costs.ballanceValues.at(std::string(what));
    }
    [[nodiscard]] Goods won(bool hard, const std::vector<EPieceType>& powerUpsLeft) const;
    [[nodiscard]] Goods chapter(int chapter) const;  // chapter 12 is the second one of area 1

    struct Draw {
        Goods goods;
        double weight = 0;
    };
    std::vector<Draw> dailyGifts, weeklyGifts;
    int start = 0;                // coins of a new player
    int monthlyPack = 0;          // coins for $10
    int task = 0, tasksADay = 0;  // coins for one task
    int videos = 0;               // coins for all the videos that one may watch at once
    // Coins for each place in the arena's list at the end of a week. Only players with a cup get them.
    std::vector<int> arenaPlaces;
    struct Stage {
        int wins = 0;
        Goods goods;
    };
    std::vector<Stage> cavern;
    struct ShopPack {
        // For `minutes` after the pack was bought, each level begins with a booster. 0: the pack has no
        // such boosters.
        int price = 0, minutes = 0;
    };
    std::vector<ShopPack> shopPacks;

    // The first level at which each of these is available.
    struct Opens {
        int gifts = 0, videos = 0, boosters = 0, shopPacks = 0, tasks = 0;
    } opens;
    [[nodiscard]] bool helps(int level, int attempt) const;  // whether this attempt gets easier tiles

    // The event that a player at this level plays in the evening of this day. Only events that take turns
    // count. The first day is the Monday of week 1.
    [[nodiscard]] EventType eveningOf(int day, int level) const;

private:
    BallanceData m_costs;
    RewardData m_rewards;
    DayRewardData m_chapters;
    LevelsEmitOrder m_emitOrder;
    GameEventsBallanceData m_gates;
    EventsScheduleData m_calendar;
};
