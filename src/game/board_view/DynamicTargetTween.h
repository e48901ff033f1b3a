#pragma once

#include "scene/ComponentType.h"

// Fills its object up: its height follows the part that it was last told, at a steady speed.
class DynamicTargetTween : public Component {
public:
    void SetDest(float part);   // 1: full
    void SetValue(float part);  // at once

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

    float Speed = 1;  // parts in a second
    float m_value = 0;
    float m_dest = 0;
};
