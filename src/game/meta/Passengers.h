#pragma once

#include "scene/ComponentType.h"

// Part of something that comes to its place from elsewhere: whoever is to stand in it there is seen coming along. He himself
// is there already.
class Passengers : public Component {
protected:
    void wake() override;
    void lateFrame() override;
    void disable() override;

private:
    void show(const glm::vec3& away) const;  // from where they are
    glm::vec3 m_place{0, 0, 0};
};
