#pragma once

#include "base/Event.h"
#include "ui/Control.h"
#include "ui/Text.h"

// A line of text that the player can edit. A press on it opens the keyboard; a press
// elsewhere, Enter or the back key ends the writing. Tab moves to the next field of the
// same canvas, and with Shift to the previous one.
class InputField : public Control, public HandlesClick {
public:
    Event<const std::string&> OnChange;  // after each keystroke, and when code sets another text
    Event<const std::string&> OnEnd;     // always when the writing ends
    Event<> OnDone, OnCancel;            // by Enter, or by the back key; raised before OnEnd

    [[nodiscard]] const std::string& text() const { return m_text; }
    void setText(std::string text);
    void setTextQuietly(std::string text);
    int mostCharacters = 0;                 // 0: no limit
    std::function<bool(char32_t)> accepts;  // none: all visible characters are accepted
    bool pressChoosesAll = false;           // for numbers, since one rarely changes a single digit
    // Enter doesn't end the writing, so that several lines can be entered one after another
    bool goesOnAfterEnter = false;

    void beginWriting();
    void chooseAll();  // the next input replaces the whole text
    void endWriting();
    [[nodiscard]] bool isWriting() const { return m_writing; }
    void pointerClick(const PressEvent& press) override;

    static constexpr auto record() {
        return fields(fieldsOf<Control>(), field(&InputField::m_text, "text"),
            field(&InputField::m_shown, "shown"), field(&InputField::m_hint, "hint"),
            field(&InputField::mostCharacters, "mostCharacters"),
            field(&InputField::m_boundChange, "onChange"), field(&InputField::m_boundEnd, "onEnd"));
    }

protected:
    void wake() override { show(); }
    void disable() override { endWriting(); }
    void frame() override;
    void paint(DrawList& list) override;
    void leave(DrawList& list) override;

private:
    void take(std::span<const Input::Typed> all);
    // Goes to another field; false when there is none.
    bool goOn(bool back, std::span<const Input::Typed> rest);
    bool apply(const Input::Typed& typed);  // false when the writing has ended
    [[nodiscard]] bool takes(char32_t character) const;
    void write(std::string_view typed);
    void erase(std::size_t from, std::size_t count);
    void change(std::u32string characters);
    void show();
    [[nodiscard]] glm::vec2 caretPlace() const;  // within `m_shown`

    std::string m_text;
    Ref<Text> m_shown;        // shows the text; begins at the left
    Ref<SceneObject> m_hint;  // only shown while there is no text
    BoundCalls m_boundChange, m_boundEnd;
    std::size_t m_caret = 0;  // the caret stands before this character
    std::string m_composing;  // text that the keyboard may still change
    bool m_writing = false;
    bool m_allChosen = false;
    Seconds m_lastKey = 0;
    Seconds m_begunByKey = -1;
};
