#pragma once

#include "scene/Component.h"
#include "scene/ComponentType.h"
#include "ui/CanvasPart.h"

// Fades all that is on its object and below it, and can switch off the controls there.
class CanvasGroup : public Component, public CanvasPart {
public:
    float alpha = 1;
    bool interactable = true;

    RECORD(CanvasGroup, alpha, interactable)

protected:
    bool enter(DrawList& list) override;
    void leave(DrawList& list) override;

private:
    float m_before = 1;
};
