#pragma once

#include "base/Event.h"
#include "ui/Control.h"
#include "ui/fwd.h"

// A switch that is on or off. Its event is raised on every real change, by a finger or by code.
class Toggle : public Control, public HandlesClick {
public:
    Event<bool> OnChange;

    [[nodiscard]] bool isOn() const { return m_on; }
    void setOn(bool on);
    void setOnQuietly(bool on);  // raises no events, neither this toggle's nor its group's
    [[nodiscard]] ToggleGroup* group() const { return m_group.get(); }

    void pointerClick(const PressEvent& press) override;
    [[nodiscard]] bool takesClicks() const override { return interactable(); }

    static constexpr auto record() {
        return fields(fieldsOf<Control>(), field(&Toggle::m_on, "on"), field(&Toggle::m_mark, "mark"),
            field(&Toggle::m_offMark, "offMark"), field(&Toggle::m_group, "group"),
            field(&Toggle::m_bound, "onChange"));
    }
    static constexpr auto methods() { return std::tuple{method("SetOn", &Toggle::setOn)}; }

protected:
    void wake() override { showMarks(); }

private:
    void change(bool on, bool quietly);
    void showMarks();

    bool m_on = false;
    Ref<SceneObject> m_mark, m_offMark;  // shown while it is on, and while it is off
    Ref<ToggleGroup> m_group;
    BoundCalls m_bound;
};

// Raised when a finger has switched any toggle: `scene.shared<SwitchedToggles>()`.
struct SwitchedToggles {
    Event<> OnSwitched;
};

// At most one toggle of a group is on. Switching one on switches the others off, and their events come first.
class ToggleGroup : public Component {
public:
    bool mayBeAllOff = false;

    [[nodiscard]] std::vector<Toggle*> toggles() const;
    [[nodiscard]] Toggle* on() const;

    RECORD(ToggleGroup, mayBeAllOff)
};
