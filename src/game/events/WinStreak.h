#pragma once

#include "Feature.h"
#include "HeldMoment.h"
#include "catalogue/PieceTypes.h"
#include "popups/OwnedPopup.h"

class GameEventsManager;

// A player who has won levels in a row finds a chest at the start of the next one, a better one each time,
// until he loses.
class WinStreak : public Feature {
public:
    explicit WinStreak(Heart& game);
    void begin() override;
    Event<const std::vector<EPieceType>&> OnChest;  // the chest has these power-ups

private:
    void openChest(const std::function<void()>& goOn);

    Heart& m_game;
    GameEventsManager* m_events = nullptr;
    OwnedPopup m_chestBoostersReward;
};
