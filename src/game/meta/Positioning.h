#pragma once

#include "scene/ComponentType.h"
#include "scene/SceneObject.h"

#include <optional>

// For whoever lays out an island: its object follows the mouse over the ground while A is held, and
// turns with it while Q is.
class PropPositioning : public Component {
protected:
    void frame() override;
    virtual void put(const glm::vec3& place) { object().setPosition(place); }

private:
    std::optional<float> m_turnedAt;  // where the mouse was, from left to right
    inline static float h = 0;        // the ground that was met last lies so far below 0
};

// The same for people.
class CharacterPositioning : public PropPositioning {
protected:
    void put(const glm::vec3& place) override;
};
