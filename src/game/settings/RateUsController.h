#pragma once

#include "Feature.h"
#include "popups/OwnedPopup.h"

// Asks for a rating when the player has won certain levels, once for each, until he has been to the store.
class RateUsController : public Feature {
public:
    explicit RateUsController(Heart& game);

    void OnLevelComplete();
    void OnSwitchToMetaGame();
    void OnShowRateUs();
    void UpdateWinLevelNumberToShowRateUsPopup();  // chooses the level after which to ask next
    void neverAgain();

private:
    void open();

    Heart& m_game;
    WhiteboardEntry m_level, m_due;
    OwnedPopup m_popup;
};
