#pragma once

#include "Feature.h"
#include "ui/OwnedPopup.h"

// Tells once of each kind of event that it runs, and what there is to win.
class EventAnnouncements : public Feature {
public:
    explicit EventAnnouncements(Heart& game) : m_game(game) {}
    void begin() override;

private:
    Heart& m_game;
    OwnedPopup m_popup;
};
