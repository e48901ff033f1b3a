#pragma once

#include "base/Event.h"
#include "ui/Control.h"

// A value between two ends, set by dragging a handle. With a longer handle it is a scroll bar.
class Slider : public Control, public HandlesDrag {
public:
    Event<float> OnChange;  // also when code sets another value

    [[nodiscard]] float value() const { return m_value; }
    void setValue(float value);
    void setValueQuietly(float value);
    void setHandlePart(float part);  // 0 to 1: how much of the way the handle covers

    void pointerDown(const PressEvent& press) override;
    void dragMoves(const PressEvent& press) override;

    static constexpr auto record() {
        return fields(fieldsOf<Control>(), field(&Slider::m_value, "value"), field(&Slider::m_least, "least"),
            field(&Slider::m_most, "most"), field(&Slider::m_whole, "whole"),
            field(&Slider::m_vertical, "vertical"), field(&Slider::m_handle, "handle"),
            field(&Slider::m_handlePart, "handlePart"), field(&Slider::m_fill, "fill"),
            field(&Slider::m_bound, "onChange"));
    }

protected:
    void wake() override { show(); }

private:
    void follow(const PressEvent& press);
    void show();

    float m_value = 0, m_least = 0, m_most = 1;
    bool m_whole = false;  // whole numbers only
    bool m_vertical = false;
    Ref<SceneObject> m_handle;  // moves along the rectangle of its parent
    float m_handlePart = 0;
    Ref<Image> m_fill;  // filled up to the value
    BoundCalls m_bound;
};
