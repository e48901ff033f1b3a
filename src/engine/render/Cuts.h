#pragma once

#include "scene/Component.h"

#include <cstdint>
#include <vector>

// What comes and goes all at once and changes much of the picture, as popups and screens do. The painter then
// lets the last picture fade over what comes next: a cross-fade. `scene.shared<Cuts>()`
class Cuts {
public:
    // What `fadesIn` by itself only fades when it goes.
    void enter(const Component& component, bool fadesIn);
    void leave(const Component& component);

private:
    friend class Painter;
    struct Entered {
        const Component* component;
        bool fadesIn;
        std::uint64_t number;  // another one each time
    };
    std::vector<Entered> m_entered;
};
