#include "ui/Toggle.h"

#include "scene/Scene.h"

void Toggle::setOn(bool on) { change(on, false); }
void Toggle::setOnQuietly(bool on) { change(on, true); }

void Toggle::setGroup(ToggleGroup* group) {
    group_ = group;
    if (!on_ || !group) return;
    for (Toggle* other : group->toggles())
        if (other != this && other->on_) return setOn(false);
}

void Toggle::change(bool on, bool quietly) {
    if (on == on_) return;
    const Ref<ToggleGroup> group = group_ && group_->active() && active() ? group_ : nullptr;
    const auto isOther = [this](const Toggle* toggle) { return toggle != this && toggle->on_; };
    if (!on && group && !group->mayBeAllOff && std::ranges::none_of(group->toggles(), isOther)) return;
    on_ = on;
    showMarks();
    const Ref<Toggle> self = this;
    if (on && group) {
        std::vector<Ref<Toggle>> others;
        for (Toggle* other : group->toggles())
            if (isOther(other)) others.emplace_back(other);
        for (const Ref<Toggle>& other : others)
            if (other && self && on_) other->change(false, quietly);
    }
    if (quietly || !self || on_ != on) return;
    callAll(bound_);
    if (self) OnChange(on);
}

void Toggle::showMarks() {
    if (mark_) mark_->setActive(on_);
    if (offMark_) offMark_->setActive(!on_);
}

void Toggle::pointerClick(const PressEvent& press) {
    if (press.finger != Input::rightButton && interactable()) setOn(!on_);
}

std::vector<Toggle*> ToggleGroup::toggles() const {
    std::vector<Toggle*> result;
    for (Toggle* toggle : scene().getAll<Toggle>())
        if (toggle->group() == this && toggle->active()) result.push_back(toggle);
    return result;
}

Toggle* ToggleGroup::on() const {
    for (Toggle* toggle : toggles())
        if (toggle->isOn()) return toggle;
    return nullptr;
}
