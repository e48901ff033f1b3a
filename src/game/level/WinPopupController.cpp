#include "level/WinPopupController.h"

#include "Game.h"
#include "level/LevelManager.h"
#include "scene/Scene.h"
#include "ui/LTAnimation.h"
#include "ui/Text.h"
#include "ui/WhiteboardBindings.h"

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
    if (!game || !answer()) return;
    for (const Ref<SceneObject>& each : objects)
        if (each) each->setActive(true);
    // Now the counters run up to what was paid when the level was won.
    game->whiteboard.GetData(COINS_REWARD)->SetValue(game->whiteboard.valueOf(COINS));
    game->whiteboard.GetData(STARS_REWARD)->SetValue(game->whiteboard.valueOf(STARS));
    leaveAfter(DelayedTime);
}

void WinPopupController::leaveAfter(float seconds) {
    scene().tweens().call(
        seconds,
        [this] {
            OnClosePopup();
            if (Game* game = Game::instance) game->levelManager->BackFromLevelToMeta();
        },
        this);
}

void WinPopupControllerLegendary::wake() {
    AutoDestroy = false;
    Game* game = Game::instance;
    if (!game || !game->levelManager) return;
    const int won = game->levelManager->GetGoldCups();
    for (int cups = 1; cups <= 4; ++cups)
        if (SceneObject* holder = object().find(fmt::format("Panel/holderFor{}", cups)))
            holder->setActive(cups == won);
    game->whiteboard.GetData(GOLD_CUPS_REWARD)->SetValue(game->whiteboard.valueOf(GOLD_CUPS) - won);
}

void WinPopupControllerLegendary::OnButtonContinueClick() {
    Game* game = Game::instance;
    if (!game || !answer()) return;
    float flight = 0;
    for (LTAnimation* cup : object().getAllBelow<LTAnimation>(SceneObject::Which::activeOnly)) {
        if (cup->id != "01move") continue;
        cup->play();
        flight = std::max(flight, cup->delay + cup->duration);
    }
    if (auto* counter = object().getBelow<WhiteboardTimedTextValue>()) counter->timeChange = flight;
    game->whiteboard.GetData(GOLD_CUPS_REWARD)->SetValue(game->whiteboard.valueOf(GOLD_CUPS));
    leaveAfter(flight + 1);
}
