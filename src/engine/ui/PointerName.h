#pragma once

#include "time/Clock.h"
#include "ui/Text.h"

// What something is called, for those who let the pointer rest on it.
class PointerName : public Component {
public:
    std::string text;
    Ref<SceneObject> lit;  // seen while the pointer is there, and a press would do something
    bool atOnce = false;   // it tells of what is just being done: also during a press, and without waiting
    RECORD(PointerName, text, lit)
};

// Shows the name of what lies under the pointer, in a box of its own beside it. A program that is
// used with a mouse has one; in others nobody looks for what lies there. After a press the name is
// gone until the pointer moves on: who has pressed something knows it, and nothing hides what the
// press has brought.
class PointerNames : public Component {
public:
    static constexpr Seconds rests = 0.35;  // so long the pointer rests before a name comes

    [[nodiscard]] SceneObject* under() const { return m_under.get(); }  // the named thing; or none

    static constexpr auto record() {
        return fields(field(&PointerNames::m_box, "box"), field(&PointerNames::m_shown, "shown"));
    }

protected:
    void wake() override;
    void frame() override;

private:
    void light(bool on);
    void place();

    Ref<SceneObject> m_box;
    Ref<Text> m_shown;
    Ref<SceneObject> m_under;
    Seconds m_since = 0;
    std::optional<glm::vec2> m_pressedAt;
};
