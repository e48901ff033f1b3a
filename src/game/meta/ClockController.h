#pragma once

#include "scene/ComponentType.h"

// Turns the hands of a clock to the device's local time. The clock stands at nine until the thing named in
// `standsUntil` is mended.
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
