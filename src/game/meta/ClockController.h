#pragma once

#include "scene/ComponentType.h"

// Turns the hands of a clock to the device's local time.
class ClockController : public Component {
public:
    Ref<SceneObject> hours, minutes;
    RECORD(ClockController, hours, minutes)

protected:
    void frame() override;
};
