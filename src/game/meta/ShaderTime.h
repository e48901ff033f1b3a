#pragma once

#include "render/Renderer.h"
#include "scene/Scene.h"

// Tells the shader of the picture beside it what time it is, as `_Time`: for water and whatever else moves by itself.
class ShaderTime : public Component {
protected:
    void frame() override {
        static const ValueName time = "_Time";
        constexpr double turnsAround = 3600;  // before a shader's numbers get coarse
        if (auto* picture = object().get<Renderer>())
            picture->values().set(time, static_cast<float>(std::fmod(scene().clock().game(), turnsAround)));
    }
};
