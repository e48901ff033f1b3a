#pragma once

#include "scene/ComponentType.h"

#include <glm/vec3.hpp>

// A will-o'-the-wisp at rest: it bobs up and down and blinks, and four little rocks circle round it.
class WispAnimation : public Component {
public:
    Ref<SceneObject> glow, body, eyes;
    Ref<SceneObject> rocksGroup, rock1, rock2, rock3, rock4;
    float blinkTime = 2;   // how long a blink is, in thirds of a second
    float blinkDelay = 5;  // seconds between two blinks; the first one comes up to five earlier or later

    RECORD(WispAnimation, glow, body, eyes, rocksGroup, rock1, rock2, rock3, rock4, blinkTime, blinkDelay)

protected:
    void start() override;
    void frame() override;

private:
    void moveEyelids(float frame);
    glm::vec3 glow_startPos{}, body_startPos{}, eyes_startPos{}, eyes_startScale{1, 1, 1};
    float offset = 0;  // so that no two of them move alike
    bool blink = false;
    float curBlinkTime = 0, curBlinkDelay = 0;
};

// Gives the mesh on its object a random red, by which shaders let each one flicker differently. In a template
// it stands after the component that builds the mesh.
class WispAnimation2 : public Component {
public:
    static constexpr auto record() { return fields(); }

protected:
    void start() override;

private:
    std::uint8_t offset = 0;
};
