#pragma once

#include "platform/AudioSource.h"
#include "scene/ComponentType.h"

#include <vector>

class Animation;

// Sleeping guardians who stand on each other. Clips animate `awake`: how many of them are awake, counted from
// the lowest. Between two whole numbers one is just waking up or falling asleep, and those above him move
// with him. When all are awake, their chest opens.
class GuardianPillar : public Component {
public:
    float awake = 0;
    std::vector<Ref<SceneObject>> heads;  // each has the parts "Awake" and "Asleep"
    Ref<SceneObject> top;                 // what the highest guardian has on his head
    Ref<Animation> chest;
    Ref<AudioSource> wakes, sleeps;

    RECORD(GuardianPillar, awake, heads, top, chest, wakes, sleeps)

protected:
    void wake() override;
    void lateFrame() override;

private:
    void pose();
    std::vector<float> m_heights;  // the heights at which the guardians' feet rest, and then that of `top`
    float m_posed = -1;
};
