#pragma once

#include "popups/IPopup.h"

// The popup of `LoginOptionsPopup` for the settings. Here its buttons sign in and out, and their texts
// say which.
class SaveProgressPopup : public IPopup {
public:
    using IPopup::IPopup;
    void Show();

    Event<> OnClose;

private:
    void pressFacebook();
    void pressGoogle();
    void showCaptions();
    void setCaption(std::uint32_t id, std::string_view text) const;
};
