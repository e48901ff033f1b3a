#pragma once

#include "ui/IPopup.h"

class Heart;

struct OutOfLivesPopupResultEventArg {
    enum class Action { RefillLives, Close, Retry } action;
};

// Sells new lives to a player who has none, and answers `Retry` as soon as he needs none, wherever they came from.
class OutOfLivesPopup : public IPopup {
public:
    // `plays`: whether there is still something to play with them.
    explicit OutOfLivesPopup(
        Heart& game, std::function<bool()> plays = [] { return true; });
    void Show();

    Event<const OutOfLivesPopupResultEventArg&> OnResult;

private:
    void refill();
    void watch();
    void close();

    Heart& m_game;
    std::function<bool()> m_plays;
};
