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
    inline static float h = 0;        // how far below 0 the ground lies that was met last
};

// The same for people.
class CharacterPositioning : public PropPositioning {
protected:
    void put(const glm::vec3& place) override;
};
