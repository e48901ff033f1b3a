#pragma once

#include "popups/IPopup.h"

inline constexpr std::string_view LOGIN_OPTIONS_POPUP = "Assets/Bundles/popup/LoginOptions";

// Lets the player choose where to sign in. OnClose also comes when there is nothing left to sign in to.
class LoginOptionsPopup : public IPopup {
public:
    using IPopup::IPopup;
    void Show();

    Event<> OnClose;
};
