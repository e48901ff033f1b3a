#pragma once

#include "level/LevelTypes.h"
#include "popups/IPopup.h"

class Heart;

struct OutOfLivesPopupResultEventArg {
    enum class Action { RefillLives, Close, Retry } action;
};

// Sells new lives to a player who has none. Answers `Retry` as soon as he has lives again, wherever they
// came from.
class OutOfLivesPopup : public IPopup {
public:
    // `levels` is the kind of level that the player wants to play. The popup asks only while such
    // levels count.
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
