#pragma once

#include "base/Event.h"
#include "ui/Control.h"

// A value between two ends, set by dragging a handle. With a handle that covers a part of the way it is a scroll bar.
class Slider : public Control, public HandlesDrag {
public:
    Event<float> OnChange;  // also when code sets another value

    [[nodiscard]] float value() const { return value_; }
    void setValue(float value);
    void setValueQuietly(float value);
    void setHandlePart(float part);  // 0 to 1: how much of the way the handle covers

    void pointerDown(const PressEvent& press) override;
    void dragMoves(const PressEvent& press) override;

    static constexpr auto record() {
        return fields(fieldsOf<Control>(), field(&Slider::value_, "value"), field(&Slider::least_, "least"),
            field(&Slider::most_, "most"), field(&Slider::whole_, "whole"),
            field(&Slider::vertical_, "vertical"), field(&Slider::handle_, "handle"),
            field(&Slider::handlePart_, "handlePart"), field(&Slider::fill_, "fill"),
            field(&Slider::bound_, "onChange"));
    }

protected:
    void wake() override { show(); }

private:
    void follow(const PressEvent& press);
    void show();

    float value_ = 0, least_ = 0, most_ = 1;
    bool whole_ = false;  // whole numbers only
    bool vertical_ = false;
    Ref<SceneObject> handle_;  // moves along the rectangle of its parent
    float handlePart_ = 0;
    Ref<Image> fill_;  // filled up to the value
    BoundCalls bound_;
};
