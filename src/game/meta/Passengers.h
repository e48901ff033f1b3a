#pragma once

#include "scene/ComponentType.h"

// Part of something that comes to its place from elsewhere, or leaves it: whoever stands in it there is seen going along. He
// himself is there all the time.
class Passengers : public Component {
protected:
    void wake() override;
    void lateFrame() override;
    void disable() override;

private:
    void show(const glm::mat4& motion) const;  // away from its place
    glm::mat4 m_rest{1};
};
