#pragma once

#include "base/Event.h"
#include "ui/Control.h"
#include "ui/fwd.h"

// On or off. Its event is raised on every real change, by a finger or by code.
class Toggle : public Control, public HandlesClick {
public:
    Event<bool> OnChange;

    [[nodiscard]] bool isOn() const { return on_; }
    void setOn(bool on);
    void setOnQuietly(bool on);  // without events, its own and those of its group
    void setGroup(ToggleGroup* group);
    [[nodiscard]] ToggleGroup* group() const { return group_.get(); }

    void pointerClick(const PressEvent& press) override;

    static constexpr auto record() {
        return fields(fieldsOf<Control>(), field(&Toggle::on_, "on"), field(&Toggle::mark_, "mark"),
            field(&Toggle::offMark_, "offMark"), field(&Toggle::group_, "group"),
            field(&Toggle::bound_, "onChange"));
    }
    static constexpr auto methods() { return std::tuple{method("SetOn", &Toggle::setOn)}; }

protected:
    void wake() override { showMarks(); }

private:
    void change(bool on, bool quietly);
    void showMarks();

    bool on_ = false;
    Ref<SceneObject> mark_, offMark_;  // shown while it is on, and while it is off
    Ref<ToggleGroup> group_;
    BoundCalls bound_;
};

// Of its toggles at most one is on. One that is switched on switches the others off first, with their events.
class ToggleGroup : public Component {
public:
    bool mayBeAllOff = false;

    [[nodiscard]] std::vector<Toggle*> toggles() const;
    [[nodiscard]] Toggle* on() const;

    static constexpr auto record() { return fields(field(&ToggleGroup::mayBeAllOff, "mayBeAllOff")); }
};
