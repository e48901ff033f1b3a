#pragma once

#include "scene/ComponentType.h"

// Shows how full something is by the height of its object. The height changes at a steady speed until it
// reaches the value that was set last.
class DynamicTargetTween : public Component {
public:
    void SetDest(float part);   // 1: full
    void SetValue(float part);  // shows the value at once

    RECORD(DynamicTargetTween, Speed)
    static constexpr auto methods() {
        return std::tuple{method("SetDest", &DynamicTargetTween::SetDest),
            method("SetValue", &DynamicTargetTween::SetValue)};
    }

protected:
    void wake() override { SetValue(0); }
    void frame() override;

private:
    void show() const;

    float Speed = 1;  // parts of the full height in a second
    float m_value = 0;
    float m_dest = 0;
};
