#pragma once

#include "scene/ComponentType.h"

// Turns the hands of a clock to the device's local time. Until the thing of this name is mended it stands at nine.
class ClockController : public Component {
public:
    Ref<SceneObject> hours, minutes;
    std::string standsUntil;
    RECORD(ClockController, hours, minutes, standsUntil)

protected:
    void frame() override;

private:
    [[nodiscard]] bool stands() const;
};
