#pragma once

#include "scene/ComponentType.h"
#include "time/Clock.h"
#include "ui/Image.h"

// The meter that power-ups charge, and that gives chibis when it is full. Its picture follows its value
// at a steady speed.
class ProgressRadialBehaviour : public Component {
public:
    void IncrementValue(int percent);
    void fillUp(Seconds over);  // fills it for the next chibi; a full meter begins anew from empty
    void settle(int percent);   // shows what is left in it after the last chibi

    RECORD(ProgressRadialBehaviour, ProgressSpeed)

protected:
    void start() override;
    void frame() override;

private:
    float ProgressSpeed = 0.5f;  // parts of a full meter in a second
    float m_value = 0;
    float m_progressValue = 0;  // what is shown
    float m_currentProgressSpeed = 0.5f;
};
