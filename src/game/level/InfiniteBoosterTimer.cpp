#include "level/InfiniteBoosterTimer.h"

#include "ui/LivesDisplay.h"

#include "level/InfiniteBoostersManager.h"
#include "meta/MetaGame.h"
#include "player/UnitGenerator.h"

void InfiniteBoosterTimer::frame() {
    const Game* game = Game::instance;
    const InfiniteBoostersManager* boosters =
        game && game->metaGameManager ? game->metaGameManager->getInfiniteBoostersManager() : nullptr;
    if (!boosters) return;
    const int left = boosters->GetInfiniteBoosterRemainingTime(m_boosterID);
    if (left > 0) {
        if (m_timer) m_timer->setText(timeLeftText(left));
        return;
    }
    if (TurnOnGO) TurnOnGO->setActive(true);
    if (TurnOffGO) TurnOffGO->setActive(false);
}
