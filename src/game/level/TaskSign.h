#pragma once

#include "Feature.h"

// Shows in the running level how far a task has come: below the goals, where it covers no tile.
class TaskSign {
public:
    explicit TaskSign(Heart& game) : m_game(game) {}
    void show(const std::string& icon, int amount, int required);

private:
    Heart& m_game;
    Ref<SceneObject> m_shown;  // destroyed with the level
    std::string m_icon;
};
