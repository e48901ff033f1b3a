#pragma once

#include "player/Whiteboard.h"
#include "ui/IPopup.h"

class PurchaseManager;

struct OutOfLivesPopupResultEventArg {
    enum class Action { RefillLives, Close, Retry } action;
};

// Sells new lives to a player who has none, and answers `Retry` as soon as there is one, wherever it came from.
class OutOfLivesPopup : public IPopup {
public:
    OutOfLivesPopup(AssetManager& assets, Whiteboard& whiteboard, PurchaseManager& purchases)
        : IPopup(assets), m_whiteBoard(whiteboard), m_purchaseManager(purchases) {}
    void Show();
    void Hide() override;

    Event<const OutOfLivesPopupResultEventArg&> OnResult;

private:
    void refill();
    void close();
    void livesChanged(WhiteboardData& lives);

    Whiteboard& m_whiteBoard;
    PurchaseManager& m_purchaseManager;
};
