#pragma once

#include "lessons/PointedOut.h"

#include <memory>

class Heart;

// Sits on the popup before a level that brings the player his first boosters of a kind. It points at them
// until he takes one along.
class BoosterTutorial : public Component {
public:
    static void showWhenDue(const Heart& game, SceneObject& popup);

protected:
    void disable() override;

private:
    std::unique_ptr<PointedOut> m_pointer;
};
