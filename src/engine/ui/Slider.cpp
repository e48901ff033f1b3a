#include "ui/Slider.h"

#include "scene/Scene.h"
#include "ui/Canvas.h"

#include <algorithm>
#include <cmath>

void Slider::setValue(float value) {
    const float before = value_;
    setValueQuietly(value);
    if (value_ == before) return;
    const Ref<Slider> self = this;
    callAll(bound_);
    if (self) OnChange(value_);
}

void Slider::setValueQuietly(float value) {
    if (whole_) value = std::round(value);
    value_ = std::clamp(value, least_, std::max(least_, most_));
    show();
}

void Slider::setHandlePart(float part) {
    handlePart_ = std::clamp(part, 0.f, 1.f);
    show();
}

void Slider::show() {
    const float part = most_ > least_ ? (value_ - least_) / (most_ - least_) : 0;
    if (fill_) fill_->setFillAmount(part);
    if (!handle_) return;
    Anchors anchors = handle_->anchors();
    const int axis = vertical_ ? 1 : 0;
    anchors.min[axis] = part * (1 - handlePart_);
    anchors.max[axis] = anchors.min[axis] + handlePart_;
    if (anchors != handle_->anchors()) handle_->setAnchors(anchors);
}

void Slider::pointerDown(const PressEvent& press) {
    Control::pointerDown(press);
    follow(press);
}

void Slider::dragMoves(const PressEvent& press) { follow(press); }

void Slider::follow(const PressEvent& press) {
    const Canvas* canvas = object().getAbove<Canvas>();
    if (!canvas || press.finger == Input::rightButton || !interactable()) return;
    const SceneObject& way = handle_ && handle_->parent() ? *handle_->parent() : object();
    const int axis = vertical_ ? 1 : 0;
    const float length = way.size()[axis] * (1 - handlePart_);
    if (length <= 0) return;
    const glm::vec2 at = glm::vec2(way.toLocal(canvas->screenToWorld(press.at))) - way.lowerLeft();
    const float part = std::clamp((at[axis] - way.size()[axis] * handlePart_ / 2) / length, 0.f, 1.f);
    setValue(least_ + part * (most_ - least_));
}
