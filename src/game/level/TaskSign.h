#pragma once

#include "Feature.h"

// How far a task has come, told in the level where that happens: below its goals, where it covers no tile.
class TaskSign {
public:
    explicit TaskSign(Heart& game) : m_game(game) {}
    void show(const std::string& icon, int amount, int required);

private:
    Heart& m_game;
    Ref<SceneObject> m_shown;  // goes with the level
    std::string m_icon;
};
