#pragma once

#include "base/Event.h"
#include "ui/Control.h"
#include "ui/Text.h"

// One line that the player writes. A press on it opens the keyboard; another press elsewhere, Enter or the back key ends
// the writing.
class InputField : public Control, public HandlesClick {
public:
    Event<const std::string&> OnChange;  // after each keystroke, and when code sets another text
    Event<const std::string&> OnEnd;     // of writing, however it ended
    Event<> OnDone, OnCancel;            // Enter, or the back key; before OnEnd

    [[nodiscard]] const std::string& text() const { return text_; }
    void setText(std::string text);
    void setTextQuietly(std::string text);
    int mostCharacters = 0;                 // in 16-bit units, as names are counted; 0: no limit
    std::function<bool(char32_t)> accepts;  // none: everything that can be seen

    void beginWriting();
    void endWriting();
    [[nodiscard]] bool isWriting() const { return writing_; }
    void pointerClick(const PressEvent& press) override;

    static constexpr auto record() {
        return fields(fieldsOf<Control>(), field(&InputField::text_, "text"),
            field(&InputField::shown_, "shown"), field(&InputField::hint_, "hint"),
            field(&InputField::mostCharacters, "mostCharacters"),
            field(&InputField::boundChange_, "onChange"), field(&InputField::boundEnd_, "onEnd"));
    }

protected:
    void wake() override { show(); }
    void disable() override { endWriting(); }
    void frame() override;
    void leave(DrawList& list) override;

private:
    bool apply(const Input::Typed& typed);  // false when it has ended the writing
    void insert(std::string_view typed);
    void erase(std::size_t from, std::size_t count);
    void change(std::u32string characters);
    void show();
    [[nodiscard]] glm::vec2 caretPlace() const;  // in the shown text

    std::string text_;
    Ref<Text> shown_;        // where it stands, beginning at the left
    Ref<SceneObject> hint_;  // seen while there is no text
    BoundCalls boundChange_, boundEnd_;
    std::size_t caret_ = 0;  // before this character
    std::string composing_;  // what stands there until the keyboard is certain of it
    bool writing_ = false;
    Seconds lastKey_ = 0;
};
