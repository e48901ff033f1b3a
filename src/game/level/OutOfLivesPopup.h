#pragma once

#include "ui/IPopup.h"

class Heart;

struct OutOfLivesPopupResultEventArg {
    enum class Action { RefillLives, Close, Retry } action;
};

// Sells new lives to a player who has none, and answers `Retry` as soon as there is one, wherever it came from.
class OutOfLivesPopup : public IPopup {
public:
    explicit OutOfLivesPopup(Heart& game);
    void Show();
    void Hide() override;

    Event<const OutOfLivesPopupResultEventArg&> OnResult;

private:
    void refill();
    void watch();
    void close();
    void livesChanged();

    Heart& m_game;
};
