#pragma once

#include "Feature.h"
#include "ui/OwnedPopup.h"

// Asks for a rating after the win of a chosen level, once on each of them, until the player has
// been to the store.
class RateUsController : public Feature {
public:
    explicit RateUsController(Heart& game);

    void OnLevelComplete();
    void OnSwitchToMetaGame();
    void OnShowRateUs();
    void UpdateWinLevelNumberToShowRateUsPopup();  // to a later one
    void neverAgain();

private:
    void open();

    Heart& m_game;
    WhiteboardEntry m_level, m_due;
    OwnedPopup m_popup;
};
