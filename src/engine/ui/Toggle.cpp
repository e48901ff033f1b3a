#include "ui/Toggle.h"

#include "scene/Scene.h"

void Toggle::setOn(bool on) { change(on, false); }
void Toggle::setOnQuietly(bool on) { change(on, true); }

void Toggle::change(bool on, bool quietly) {
    if (on == m_on) return;
    const Ref<ToggleGroup> group = m_group && m_group->active() && active() ? m_group : nullptr;
    const auto isOther = [this](const Toggle* toggle) { return toggle != this && toggle->m_on; };
    if (!on && group && !group->mayBeAllOff && std::ranges::none_of(group->toggles(), isOther)) return;
    m_on = on;
    showMarks();
    const Ref<Toggle> self = this;
    if (on && group) {
        std::vector<Ref<Toggle>> others;
        for (Toggle* other : group->toggles())
            if (isOther(other)) others.emplace_back(other);
        for (const Ref<Toggle>& other : others)
            if (other && self && m_on) other->change(false, quietly);
    }
    if (quietly || !self || m_on != on) return;
    callAll(m_bound);
    if (self) OnChange(on);
}

void Toggle::showMarks() {
    if (m_mark) m_mark->setActive(m_on);
    if (m_offMark) m_offMark->setActive(!m_on);
}

void Toggle::pointerClick(const PressEvent& press) {
    if (press.finger == Input::rightButton || !interactable()) return;
    auto& switched = scene().shared<SwitchedToggles>();
    const bool before = m_on;
    const Ref<Toggle> self = this;
    setOn(!before);
    if (!self || m_on != before) switched.OnSwitched();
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
