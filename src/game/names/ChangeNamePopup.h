#pragma once

#include "names/InsertNamePopup.h"
#include "popups/OwnedPopup.h"

#include <memory>

// Opened from the settings: lets the player change his own name and, once the seal has one, the seal's.
class ChangeNamePopup : public Tracked {
public:
    explicit ChangeNamePopup(Heart& game) : m_game(game) {}
    void Show();

    Event<> OnHide;  // all of its popups are closed

private:
    void insertName(std::string_view character);
    void end();

    Heart& m_game;
    OwnedPopup m_chooser, m_entry;
    std::unique_ptr<InsertNamePopup> m_insertName;
};
