#pragma once

#include "device/SystemLanguage.h"
#include "popups/IPopup.h"
#include "time/Tweens.h"

// The languages of the game, each in its own words. One press switches the game's texts.
class LanguagesPopUp : public IPopup {
public:
    using IPopup::IPopup;
    void Show();
    void Hide() override;
    Event<> OnHide;

    [[nodiscard]] static std::string_view buttonOf(SystemLanguage language);  // empty when it has none

private:
    void choose(int language);
};
