#pragma once

#include "scene/Component.h"
#include "ui/CanvasPart.h"

// Shows of what lies on its object and below it only the part inside its rectangle, and takes presses only there.
class RectMask : public Component, public CanvasPart {
protected:
    bool enter(DrawList& list) override;
    void leave(DrawList& list) override;
    [[nodiscard]] bool admits(const glm::vec3& world) const override;
};
