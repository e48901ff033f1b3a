#pragma once

#include "pace/Timings.h"
#include "scene/SceneObject.h"

#include <vector>

// Tiles that change their colour together: the old pictures fade out over the new ones, whose icons fade in.
class InOutFadingTransitionCtrl {
public:
    explicit InOutFadingTransitionCtrl(const FallingSettings& settings = {}) : m_settings(settings) {}

    void AddItem(SceneObject* fadeOut, SceneObject* fadeIn, SceneObject* fadeInIcon);
    void Start();                  // begins with all tiles that were added
    void Update(float deltaTime);  // to be called in each frame while `IsActive`
    void Clear();                  // shows the end at once
    [[nodiscard]] bool IsActive() const { return m_running; }

private:
    struct Item {
        Ref<SceneObject> fadeOut, fadeIn, icon;
    };

    FallingSettings m_settings;
    std::vector<Item> m_items;
    float m_elapsedTime = 0;
    bool m_running = false;
};
