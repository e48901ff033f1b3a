#pragma once

#include "ui/InputField.h"

// Tells screens what the player writes, in whichever field: `scene.shared<KeyBoardPluginComponentEvents>()`.
struct KeyBoardPluginComponentEvents {
    Event<const std::string&> keyBoardTextChanged;
    Event<> keyBoardDonePressedEvent, keyBoardCanceledEvent;
    Event<> keyBoardShow, keyBoardHide;
    // True: text fields take letters only. Screens that ask for a name set it while they are open.
    bool OnlyLetters = false;
};

// The game's text field. What was written is kept when the player is done; the back key returns to what was
// there before.
class KeyBoardPluginComponent : public InputField {
public:
    Event<> onEndEdit, onEndCancel;

    void ShowKeyboard();
    // For a screen where the player is to write: takes what he types at once, unless a keyboard would come up
    // over the screen.
    void awaitTyping();
    void HideKeyboard() { endWriting(); }
    [[nodiscard]] bool isFocused() const { return isWriting(); }
    void SetInitialText(std::string text) { m_initialText = std::move(text); }  // the back key restores it
    void SetText(std::string text);
    [[nodiscard]] const std::string& GetText() const { return text(); }

    void pointerClick(const PressEvent& press) override;

    static constexpr auto record() { return fields(fieldsOf<InputField>()); }

protected:
    void wake() override;

private:
    [[nodiscard]] KeyBoardPluginComponentEvents& events() const;
    void handleKeyBoardDonePressed();
    void handleKeyBoardCanceledPressed();

    std::string m_initialText;
};
