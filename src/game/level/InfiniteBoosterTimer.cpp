#include "level/InfiniteBoosterTimer.h"

#include "Feature.h"
#include "level/InfiniteBoostersManager.h"
#include "widgets/Countdown.h"

void InfiniteBoosterTimer::frame() {
    const Heart* game = Heart::of(scene());
    const auto* boosters = game ? game->feature<InfiniteBoostersManager>() : nullptr;
    if (!boosters) return;
    const int left = boosters->GetInfiniteBoosterRemainingTime(m_boosterID);
    if (left > 0) {
        if (m_timer) m_timer->setText(timeLeftText(left));
        return;
    }
    if (TurnOnGO) TurnOnGO->setActive(true);
    if (TurnOffGO) TurnOffGO->setActive(false);
}
