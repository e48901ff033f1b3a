#pragma once

#include "clips/Animation.h"
#include "scene/SceneObject.h"

// Plays its object's clip once and then takes the object away.
class HintAnimationController : public Component {
protected:
    void start() override {
        auto& animation = object().need<Animation>();
        object().destroyAfter(animation.play());
    }
};
