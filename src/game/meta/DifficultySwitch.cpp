#include "meta/DifficultySwitch.h"

#include "Game.h"

void DifficultySwitch::updateDifficulty() {
    if (!Game::instance) return;
    const Game& game = *Game::instance;
    const int difficulty = game.getCurrentLevelDifficulty(game.GetCurrentLevelID() - offset);
    for (std::size_t i = 0; i < objects.size(); ++i)
        if (objects[i]) objects[i]->setActive(static_cast<int>(i) == difficulty);
}
