#pragma once

#include "engine/scene/Stage.h"
#include "render/Components.h"
#include "render/Visuals.h"
#include "text/Font.h"
#include "ui/Canvas.h"
#include "ui/Components.h"
#include "ui/HastyTaps.h"
#include "ui/Presses.h"

#include <string_view>

// A world made of templates, without a window, in which things are pressed as by a finger.
struct Screen : Stage {
    Screen() {
        addRenderComponents(types);
        addUiComponents(types);
        scene.shared<Visuals>().layers = {"Default", "UIPopups"};
    }

    SceneObject& show(std::string_view json, SceneObject* parent = nullptr) {
        return scene.instantiate(*Template::read(parseJson(json, "Test"), "Test", types, nullptr), parent);
    }
    void frame(Seconds length = 1.0 / 60) {
        clock.nextFrame(length);
        input.nextFrame();
        presses.frame(scene);
        scene.frame();
        scene.BeforeDrawing();
        scene.endFrame();
    }
    void frames(int count) {
        while (count-- > 0) frame();
    }

    static glm::vec2 screenPlace(const SceneObject& object) {
        return object.getAbove<Canvas>()->worldToScreen(
            object.toWorld({object.lowerLeft() + object.size() / 2.f, 0}));
    }
    // Taps like somebody who looks first: waits until the tap no longer counts as too hasty.
    void tap(const glm::vec2& at, int finger = Input::mouse) {
        while (scene.shared<HastyTaps>().drops(scene, at, finger)) frame();
        tapAtOnce(at, finger);
    }
    void tapAtOnce(const glm::vec2& at, int finger = Input::mouse) {
        input.press(at, finger);
        input.release(finger);
        frames(2);
    }
    void tap(const SceneObject& object) { tap(screenPlace(object)); }
    void drag(const glm::vec2& from, const glm::vec2& to, int steps = 5) {
        input.press(from);
        for (int i = 1; i <= steps; ++i) {
            frame();
            input.move(glm::mix(from, to, static_cast<float>(i) / static_cast<float>(steps)));
        }
        frame();
        input.release();
        frame();
    }

    ComponentTypes types;
    Presses& presses = scene.shared<Presses>();
    Input& input = scene.shared<Input>();
};
