#include "widgets/KeyBoardPluginComponent.h"

#include "input/ScreenKeyboard.h"
#include "scene/Scene.h"
#include "text/Characters.h"

KeyBoardPluginComponentEvents& KeyBoardPluginComponent::events() const {
    return scene().shared<KeyBoardPluginComponentEvents>();
}

void KeyBoardPluginComponent::wake() {
    InputField::wake();
    m_initialText = text();
    if (!accepts)  // a screen may already have said which characters it takes
        accepts = [this](char32_t c) { return !events().OnlyLetters || isLetter(c) || isMark(c); };
    OnChange.connect(*this, [this](const std::string& text) { events().keyBoardTextChanged(text); });
    OnDone.connect(this, &KeyBoardPluginComponent::handleKeyBoardDonePressed);
    OnCancel.connect(this, &KeyBoardPluginComponent::handleKeyBoardCanceledPressed);
    OnEnd.connect(*this, [this](const std::string&) { events().keyBoardHide(); });
}

void KeyBoardPluginComponent::ShowKeyboard() {
    if (isWriting() || !interactable()) return;
    events().keyBoardShow();
    beginWriting();
}

void KeyBoardPluginComponent::awaitTyping() {
    if (!scene().shared<ScreenKeyboard>().covers) ShowKeyboard();
}

void KeyBoardPluginComponent::pointerClick(const PressEvent& press) {
    if (press.finger != Input::rightButton) ShowKeyboard();
    InputField::pointerClick(press);
}

void KeyBoardPluginComponent::SetText(std::string text) {
    m_initialText = text;
    setTextQuietly(std::move(text));
}

void KeyBoardPluginComponent::handleKeyBoardDonePressed() {
    m_initialText = text();
    events().keyBoardDonePressedEvent();
    onEndEdit();
}

void KeyBoardPluginComponent::handleKeyBoardCanceledPressed() {
    setText(m_initialText);
    events().keyBoardCanceledEvent();
    onEndCancel();
}
