#pragma once

#include "time/Clock.h"
#include "ui/Text.h"

// The name of a thing, shown when the pointer rests on it: a tooltip.
class PointerName : public Component {
public:
    std::string text;
    Ref<SceneObject> lit;  // shown while the pointer is on the thing and a press would have an effect
    // The text is shown without waiting, also during a press: for news about the press itself.
    bool atOnce = false;
    RECORD(PointerName, text, lit)
};

// Shows the name of the thing under the pointer, in a box beside it. Only programs for the mouse have this.
// After a press the name is hidden until the pointer moves, so that it doesn't cover what the press
// has changed.
class PointerNames : public Component {
public:
    static constexpr Seconds rests = 0.35;  // how long the pointer has to rest before the name is shown

    // The thing under the pointer that has a name; or none.
    [[nodiscard]] SceneObject* under() const { return m_under.get(); }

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
