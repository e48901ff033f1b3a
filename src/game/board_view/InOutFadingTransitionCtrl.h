#pragma once

#include "pace/Timings.h"
#include "scene/SceneObject.h"

#include <vector>

// Tiles that change their colour together: the old pictures fade out over the new ones, whose icons fade in.
class InOutFadingTransitionCtrl {
public:
    explicit InOutFadingTransitionCtrl(const FallingSettings& settings = {}) : settings_(settings) {}

    void AddItem(SceneObject* fadeOut, SceneObject* fadeIn, SceneObject* fadeInIcon);
    void Start();                  // all that were added
    void Update(float deltaTime);  // while it is active
    void Clear();                  // shows the end at once
    [[nodiscard]] bool IsActive() const { return running_; }

private:
    struct Item {
        Ref<SceneObject> fadeOut, fadeIn, icon;
    };

    FallingSettings settings_;
    std::vector<Item> items_;
    float m_elapsedTime = 0;
    bool running_ = false;
};
