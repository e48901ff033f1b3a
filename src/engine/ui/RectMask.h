#pragma once

#include "scene/Component.h"
#include "ui/CanvasPart.h"

// Cuts off what lies on its object and below it where its rectangle ends, and takes
// presses only inside.
class RectMask : public Component, public CanvasPart {
protected:
    bool enter(DrawList& list) override;
    void leave(DrawList& list) override;
    [[nodiscard]] bool admits(const glm::vec3& world) const override;
};
