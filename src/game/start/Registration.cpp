/*
 * Counts a run once, however many games begin in it, and stores the time of the player's first
 * game.
 */
#include "start/Registration.h"

#include "player/MonotonicTimer.h"
#include "player/ids/DeviceIds.h"

void Registration::begin(Heart& game) {
    if (!std::exchange(m_counted, true)) game.whiteboard.GetData(SESSION)->add(1);
    if (game.whiteboard.valueOf(REG) > 0) return;
    game.whiteboard.GetData(REG)->SetValue(game.clock.getTotalSecondsNow());
    m_isNew = true;
}
