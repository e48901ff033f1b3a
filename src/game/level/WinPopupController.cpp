#include "level/WinPopupController.h"

#include "app/Game.h"
#include "level/LevelManager.h"
#include "scene/Scene.h"
#include "ui/Text.h"

using enum WhiteboardPredefinedId;

void WinPopupController::wake() {
    AutoDestroy = false;
    const Game* game = Game::instance;
    if (!game || !game->levelManager) return;
    if (Text* coins = object().find<Text>("Panel/TextCoinsReward"))
        coins->setText(std::to_string(game->levelManager->getCurrentCoinsReward()));
    else
        logError("Panel/TextCoinsReward not found");
}

void WinPopupController::OnButtonContinueClick() {
    Game* game = Game::instance;
    if (!game || std::exchange(m_started, true)) return;
    for (const Ref<SceneObject>& each : objects)
        if (each) each->setActive(true);
    // Now the counters run up to what was paid when the level was won.
    game->whiteboard.GetData(COINS_REWARD)->SetValue(game->whiteboard.valueOf(COINS));
    game->whiteboard.GetData(STARS_REWARD)->SetValue(game->whiteboard.valueOf(STARS));
    scene().tweens().call(
        DelayedTime,
        [this, game = Ref(*game)] {
            OnClosePopup();
            if (game) game->levelManager->BackFromLevelToMeta();
        },
        this);
}
