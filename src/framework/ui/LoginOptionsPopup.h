#pragma once

#include "ui/IPopup.h"

inline constexpr std::string_view LOGIN_OPTIONS_POPUP = "Assets/Bundles/popup/LoginOptions";

// Where to sign in. It asks to be closed, too, once there is nothing left to sign in to.
class LoginOptionsPopup : public IPopup {
public:
    using IPopup::IPopup;
    void Show();

    Event<> OnClose;
};
