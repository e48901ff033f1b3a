#pragma once

#include "scene/ComponentType.h"
#include "scene/SceneObject.h"

#include <optional>

// A tool for laying out an island. Its object follows the mouse over the ground while A is held, and turns
// with the mouse while Q is held.
class PropPositioning : public Component {
protected:
    void frame() override;
    virtual void put(const glm::vec3& place) { object().setPosition(place); }

private:
    std::optional<float> m_turnedAt;  // where the mouse was, from left to right
    inline static float h = 0;        // how far below 0 the ground was at the last place
};

// A tool for placing people on an island, with the same keys as PropPositioning.
class CharacterPositioning : public PropPositioning {
protected:
    void put(const glm::vec3& place) override;
};
