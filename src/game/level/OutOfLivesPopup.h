#pragma once

#include "level/LevelTypes.h"
#include "ui/IPopup.h"

class Heart;

struct OutOfLivesPopupResultEventArg {
    enum class Action { RefillLives, Close, Retry } action;
};

// Sells new lives to a player who has none, and answers `Retry` as soon as he needs none, wherever
// they came from.
class OutOfLivesPopup : public IPopup {
public:
    // `levels` is the kind that the player wants to play: the popup asks only while these count.
    explicit OutOfLivesPopup(Heart& game, CoreGameType levels = CoreGameType::Regular);
    void Show();

    Event<const OutOfLivesPopupResultEventArg&> OnResult;

private:
    void refill();
    void watch();
    void close();

    Heart& m_game;
    CoreGameType m_levels;
};
