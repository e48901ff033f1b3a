#pragma once

#include "lessons/PointedOut.h"

#include <memory>

class Heart;

// On the popup before a level that brings the player his first boosters of a kind: he is shown them, and takes one along.
class BoosterTutorial : public Component {
public:
    static void showWhenDue(const Heart& game, SceneObject& popup);

protected:
    void disable() override;

private:
    std::unique_ptr<PointedOut> m_pointer;
};
