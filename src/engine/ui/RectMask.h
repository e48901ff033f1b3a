#pragma once

#include "scene/Component.h"
#include "ui/CanvasPart.h"

// Hides all parts of its object, and of those below it, that lie outside of its rectangle. Presses outside
// don't reach them either.
class RectMask : public Component, public CanvasPart {
protected:
    bool enter(DrawList& list) override;
    void leave(DrawList& list) override;
    [[nodiscard]] bool admits(const glm::vec3& world) const override;
};
