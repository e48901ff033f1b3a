/*
 * Finds the next midnight in local time, and judges stored ends against it.
 */
#include "purchases/ShopDay.h"

#include "Engine.h"
#include "Feature.h"
#include "player/MonotonicTimer.h"

int ShopDay::getNextResetDateTime(const Heart& game) {
    constexpr std::int64_t day = 86'400'000;
    const Clock& clock = game.engine.clock;
    const std::int64_t local = clock.toLocal(game.clock.GetCurrentDateTime());
    // The division drops the time of day, so exactly at midnight the result is a full day later.
    return static_cast<int>(clock.toUtc((local / day + 1) * day) / 1000);
}

bool ShopDay::isOver(const Heart& game, int ends) {
    constexpr std::int64_t halfDay = 43'200;  // a flight moves midnight by less
    return ends <= game.clock.getTotalSecondsNow() || ends > getNextResetDateTime(game) + halfDay;
}
