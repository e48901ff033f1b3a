#pragma once

#include "catalogue/ViewTypes.h"
#include "level/BoosterButton.h"
#include "level/LegendaryShovelBooster.h"
#include "level/PickaxeDarkScreenController.h"
#include "popups/OwnedPopup.h"
#include "powerups/BoosterActivator.h"
#include "time/Tweens.h"

#include <optional>

class Heart;
namespace Quorb {
class Board;
class BoardDrawer;
}  // namespace Quorb

// The tools that the player can use while a level runs: the pickaxe, and the legendary shovel if he has one.
// One at a time is armed; then the next tap on the board is its strike, and a press anywhere else puts
// it away.
//
// A tool may also be pressed before the board is at rest. Then it is armed as soon as the board is. Its
// button has a check mark from the press until it strikes.
class LevelTools : public Tracked {
public:
    LevelTools(Heart& game, Quorb::BoardDrawer& board, SceneObject& mainUI, SceneObject& levelUI);

    void handleShovelClick();
    void handleLegendaryShovelClick();
    // Whether a tool was pressed that isn't armed yet: taps on the board are meant for it.
    [[nodiscard]] bool awaitsTool() const { return m_awaited.has_value(); }
    // Whether a tool is armed, or its strike still goes on.
    [[nodiscard]] bool holdsOne() const { return m_ready || m_striking; }
    void forgetPress() { await({}); }
    void pressedBeside();  // a press beside the board also puts away a tool that still waits for it
    // Answers the back key: puts away a tool that is armed or waits for the board, unless a lesson asks for
    // its strike. Returns whether it did.
    bool stepBack();
    [[nodiscard]] ViewObject button(BoosterKind tool) const;
    bool nextIsFree = false;  // the next strike costs no tool, since a lesson asks for it
    void closePopup() { m_buyBoosterPopup.close(); }
    [[nodiscard]] bool HasOpenPopup() const { return m_buyBoosterPopup.isOpen(); }

private:
    void updateButtons();
    [[nodiscard]] bool busy() const;
    [[nodiscard]] bool refuses() const;
    [[nodiscard]] bool isChosen(BoosterKind tool) const { return m_ready == tool || m_awaited == tool; }
    void await(std::optional<BoosterKind> tool);
    void takeUp(BoosterKind tool);
    void takeUpAwaited();
    [[nodiscard]] bool has(BoosterKind tool, Quorb::Board* atRest = nullptr) const;
    void arm(BoosterKind tool);
    void putAway();
    void disarm();
    void OpenPopupAddBooster();

    Heart& m_game;
    Ref<Quorb::BoardDrawer> m_board;
    BoosterButton m_shovelButton;
    std::optional<LegendaryShovelBooster> m_legendaryShovelBooster;
    ViewObject m_shovelObject, m_legendaryShovelObject;  // the two buttons, as the board knows them
    PickaxeDarkScreenController m_pickaxeDarkScreenController;
    OwnedPopup m_buyBoosterPopup;
    // A tool goes from one to the next. While it comes down on the board, the next one may be awaited.
    std::optional<BoosterKind> m_awaited, m_ready, m_striking;
    TweenId m_nextTry = noTween;
    Seconds m_chosenAt = 0;
};
