#pragma once

#include "base/Event.h"
#include "scene/SceneObject.h"

class ClickButton;
class Heart;
class KeyBoardPluginComponent;
struct KeyBoardPluginComponentEvents;

// Asks for a name, on a screen that its owner has opened. `character` says whose: "UserNamePopup",
// "SealNamePopup" or "FlowerNamePopup".
class InsertNamePopup : public Tracked {
public:
    InsertNamePopup(Heart& game, SceneObject& ui, std::string character, bool openFromSettingsMenu);
    ~InsertNamePopup() override;

    Event<> OnCloseButton;                // closed without another name
    Event<> OnInsertNameCompleteHandler;  // the name is stored and saved

private:
    void showTitle();
    void prefill();
    [[nodiscard]] ClickButton* okButton() const;
    void handleTextChanged(const std::string& text);
    void handleButtonClicked(const std::string& button);
    void finish();

    Heart& m_game;  // may be gone before this object, if a scene asks for the name
    KeyBoardPluginComponentEvents& m_keyboardEvents;
    Ref<SceneObject> m_ui;
    std::string m_characterToSetItsName;
    bool m_openFromSettingsMenu;
    Ref<KeyBoardPluginComponent> m_keyboard;
};
