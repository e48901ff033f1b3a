#pragma once

#include "Feature.h"
#include "popups/OwnedPopup.h"

// Opens the settings when the gear of the island's display is pressed, and from there the form for a letter
// to us.
class SettingsMenu : public Feature {
public:
    explicit SettingsMenu(Heart& game);
    Event<> OnHelpCentre;  // for the statistics

private:
    void open();

    Heart& m_game;
    OwnedPopup m_settings, m_support;
};
