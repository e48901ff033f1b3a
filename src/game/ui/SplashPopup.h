#pragma once

#include "ui/IPopup.h"

// The first screen after loading: play, or first sign in so that progress is kept elsewhere too.
class SplashPopup : public IPopup {
public:
    using IPopup::IPopup;
    void Show();         // still without its buttons
    void ShowButtons();  // once the player has agreed to what there is to agree to

    Event<> OnClose;  // the player wants to play

private:
    Ref<SceneObject> m_buttonPlay, m_saveProgress;
};
