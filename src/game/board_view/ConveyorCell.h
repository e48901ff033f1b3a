#pragma once

#include "fwd.h"
#include "scene/ComponentType.h"
#include "scene/SceneObject.h"

#include <array>

// The ropes around one cell of a belt, on each side where the belt doesn't pass, and a knob at both
// corners where it turns.
class ConveyorCell : public Component {
public:
    void setConveyorSlot(const Slot& slot);

    static constexpr auto record() {
        return fields(field(&ConveyorCell::m_ropes, "ropes"), field(&ConveyorCell::m_corners, "corners"));
    }

private:
    std::array<Ref<SceneObject>, 4> m_ropes;    // by EDirection: left, right, up, down
    std::array<Ref<SceneObject>, 4> m_corners;  // upper left, upper right, lower left, lower right
};
