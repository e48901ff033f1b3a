#pragma once

#include "Feature.h"
#include "ui/OwnedPopup.h"

// Behind the gear of the island's display: the settings, and from there a letter to us.
class SettingsMenu : public Feature {
public:
    explicit SettingsMenu(Heart& game);
    // For the statistics: what the player has pressed or changed, as "Languages".
    Event<std::string_view> OnPlayerSettings;
    Event<> OnHelpCentre;

private:
    void open();

    Heart& m_game;
    OwnedPopup m_settings, m_support;
};
