#pragma once

#include "scene/ComponentType.h"
#include "time/Ease.h"

// Land that lies under the sea, where nobody sees it, until a scene raises it.
class RaisingIsland : public Component {
public:
    std::string Name;  // as the scene calls it
    Ease EaseInOut = Ease::inOutSine;
    float Offset = 1;  // how deep it lies
    float Time = 1;

    RECORD(RaisingIsland, Name, EaseInOut, Offset, Time)

protected:
    void start() override;

private:
    void show(bool shown);
    void raise();
    float m_buildPos = 0;
    bool m_down = true;
};
