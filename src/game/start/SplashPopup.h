#pragma once

#include "popups/IPopup.h"

#include <memory>

class LoginOptionsPopup;

// The first screen after loading: play, or first sign in so that progress is kept elsewhere too.
class SplashPopup : public IPopup {
public:
    explicit SplashPopup(AssetManager& assets);
    ~SplashPopup() override;
    void Show();         // at first without buttons
    void ShowButtons();  // once the player has agreed to the terms

    Event<> OnClose;                 // the player wants to play
    Event<std::string_view> OnStep;  // for the statistics

private:
    void openLoginOptions();

    Ref<SceneObject> m_buttonPlay, m_saveProgress;
    std::unique_ptr<LoginOptionsPopup> m_loginOptions;
};
