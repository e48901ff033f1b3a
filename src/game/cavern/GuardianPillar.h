#pragma once

#include "platform/AudioSource.h"
#include "scene/ComponentType.h"

#include <vector>

class Animation;

// Guardians who stand on each other and sleep. Clips move `awake`, how many are awake from the foot up: between two whole
// numbers somebody is just waking up, or falling asleep, and those above him feel it. When all are awake their chest opens.
class GuardianPillar : public Component {
public:
    float awake = 0;
    std::vector<Ref<SceneObject>> heads;  // with an "Awake" and an "Asleep" one in each
    Ref<SceneObject> top;                 // what the last one has on his head
    Ref<Animation> chest;
    Ref<AudioSource> wakes, sleeps;

    RECORD(GuardianPillar, awake, heads, top, chest, wakes, sleeps)

protected:
    void wake() override;
    void lateFrame() override;

private:
    void pose();
    std::vector<float> m_heights;  // of their feet, and of the top, while nobody moves
    float m_posed = -1;
};
