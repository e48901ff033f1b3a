#include "level/LevelTools.h"

#include "Engine.h"
#include "Feature.h"
#include "base/Log.h"
#include "board_view/BoardDrawer.h"
#include "boosters/ShovelBooster.h"
#include "content/AssetManager.h"
#include "level/BuyBoosterPopup.h"
#include "level/LevelManager.h"
#include "player/ids/LeagueIds.h"
#include "popups/PopupsManager.h"
#include "ui/CanvasGroup.h"

using enum WhiteboardPredefinedId;

namespace {

// Greys out the button of a tool that can't be used now.
void setUsable(SceneObject* button, bool usable) {
    CanvasGroup* group = button ? button->get<CanvasGroup>() : nullptr;
    if (!group) return;
    group->alpha = usable ? 1 : 0.4f;
    group->interactable = usable;
}

}  // namespace

LevelTools::LevelTools(Heart& game, Quorb::BoardDrawer& board, SceneObject& mainUI, SceneObject& levelUI)
    : m_game(game),
      m_board(board),
      m_shovelButton(stockBooster("04"), levelUI.need("BoostersMain/BoosterHolder04"), game.whiteboard),
      m_shovelObject(board.view().remember(*m_shovelButton.ButtonHolder())),
      m_pickaxeDarkScreenController(mainUI, levelUI, game.assetManager) {
    if (game.whiteboard.valueOf(LEGENDARY_SHOVEL) > 0) {
        SceneObject& holder = levelUI.need("BoostersMain/BoosterHolder05");
        m_legendaryShovelBooster.emplace(holder, game.whiteboard);
        m_legendaryShovelObject = board.view().remember(holder);
    }
    updateButtons();
    game.whiteboard.GetData(PICKAXE_COUNT)->OnValueChange.connect(this, &LevelTools::updateButtons);
}

void LevelTools::updateButtons() {
    if (m_legendaryShovelBooster) m_legendaryShovelBooster->SetState(isChosen(BoosterKind::legendaryShovel));
    m_shovelButton.selected = isChosen(BoosterKind::shovel);
    m_shovelButton.UpdateState();
    if (SceneObject* holder = m_shovelButton.ButtonHolder())
        holder->setActive(m_shovelButton.state() != BoosterButton::State::Locked);
}

ViewObject LevelTools::button(BoosterKind tool) const {
    return tool == BoosterKind::shovel ? m_shovelObject : m_legendaryShovelObject;
}

bool LevelTools::busy() const {
    return !m_board || m_board->board()->levelManager().isStarting() ||
           m_board->view().pacer().DrawInProgress() || m_game.WinAnimationIsInProgress;
}

bool LevelTools::refuses() const {
    if (busy()) logInfo("UNABLE TO SELECT THE BOOSTER");
    return busy();
}

// ---- Buttons ------------------------------------------------------------------------------------

void LevelTools::handleShovelClick() {
    using enum BoosterButton::State;
    if (m_shovelButton.state() == Selected)
        putAway();
    else if (m_shovelButton.state() == Amount)
        takeUp(BoosterKind::shovel);
    else if (m_shovelButton.state() == Add && !refuses())
        OpenPopupAddBooster();
}

void LevelTools::handleLegendaryShovelClick() {
    if (!m_legendaryShovelBooster) return;
    if (m_legendaryShovelBooster->Selected())
        putAway();
    else
        takeUp(BoosterKind::legendaryShovel);
}

void LevelTools::takeUp(BoosterKind tool) {
    m_chosenAt = m_game.engine.clock.real();
    if (m_board) m_board->forgetTaps();
    await(tool);
    takeUpAwaited();
}

void LevelTools::await(std::optional<BoosterKind> tool) {
    m_awaited = tool;
    updateButtons();
}

void LevelTools::takeUpAwaited() {
    if (!m_awaited || !m_board) return;
    Quorb::Board& board = *m_board->board();
    const bool isOver = m_game.WinAnimationIsInProgress || board.taps() == Quorb::Taps::over ||
                        m_game.feature<LevelManager>()->HasOpenPopup();
    if (isOver || m_ready || (!m_striking && !has(*m_awaited))) return forgetPress();
    // After a strike the board takes no taps for a moment. One that came before the press is done first.
    const bool canStrike =
        board.taps() == Quorb::Taps::now && !holdsOne() && !busy() && has(*m_awaited, &board);
    if (canStrike) return arm(*std::exchange(m_awaited, {}));
    Tweens& tweens = m_game.engine.tweens;
    tweens.cancel(m_nextTry);
    m_nextTry = tweens.call(
        0, [this] { takeUpAwaited(); }, this);
}

bool LevelTools::has(BoosterKind tool, Quorb::Board* atRest) const {
    return tool == BoosterKind::shovel
               ? m_shovelButton.CanBeSelected(atRest)
               : m_legendaryShovelBooster && m_legendaryShovelBooster->CanBeSelected(atRest);
}

// Answers a press on a button with a check mark: puts its tool away. Two quick presses, however, mean that
// the player wants the tool, so the second one changes nothing.
void LevelTools::putAway() {
    constexpr Seconds secondPress = 0.35;
    if (m_game.engine.clock.real() - m_chosenAt < secondPress) return;
    if (m_awaited)
        forgetPress();
    else if (!refuses())
        disarm();
}

// A finger on the waiting tool's own button may not have clicked it, and then the tool stays.
void LevelTools::pressedBeside() {
    if (m_awaited && m_board && !m_board->view().IsClickIntersecWithUIObject(button(*m_awaited)))
        forgetPress();
}

bool LevelTools::stepBack() {
    if (nextIsFree || (!m_awaited && !m_ready)) return false;
    if (m_awaited)
        forgetPress();
    else
        disarm();
    return true;
}

// Once the level no longer counts, no tool is sold for it: the button is greyed out instead.
void LevelTools::OpenPopupAddBooster() {
    const auto& level = *m_game.feature<LevelManager>();
    if (!level.counts()) return setUsable(m_shovelButton.ButtonHolder(), false);
    const auto takeOne = [this] {
        m_chosenAt = m_game.engine.clock.real();
        if (!m_shovelButton.CanBeSelected(m_board->board())) return;
        arm(BoosterKind::shovel);
        m_board->uncover();  // a press on the popup's cross would be a strike
    };
    using enum BuyBoosterPopupResultEventArg::Action;
    auto* popup = m_buyBoosterPopup.make<BuyBoosterPopup>(
        {{Purchase, takeOne}, {Close},
            {Bank,
                [this] {
                    m_game.popups.OpenBankPopup({ShopWindowTrigger::OutOfGold, PlayerLocation::Level});
                },
                true}},
        m_game, level.GameType());
    if (popup) popup->Show(m_shovelButton.booster.purchaseItem, &m_shovelButton);
}

// ---- In the player's hand -----------------------------------------------------------------------

void LevelTools::arm(BoosterKind tool) {
    const bool legendary = tool == BoosterKind::legendaryShovel;
    Quorb::Board& board = *m_board->board();
    const auto booster = legendary ? std::make_shared<Boosters::LegendaryShovelBooster>(board)
                                   : std::make_shared<Boosters::ShovelBooster>(board);
    booster->OnDeselect = [self = Ref(this)] {
        if (self) self->disarm();
    };
    booster->OnStrike = [self = Ref(this)] {
        if (!self) return;
        self->m_striking = std::exchange(self->m_ready, {});
        self->updateButtons();
    };
    booster->OnActivate = [self = Ref(this), stock = legendary ? LEGENDARY_SHOVEL : PICKAXE_COUNT] {
        if (!self) return;
        if (!std::exchange(self->nextIsFree, false)) self->m_game.feature<LevelManager>()->useUp(stock);
        self->disarm();
    };
    board.boosters().putAway();
    board.boosters().SetActiveBooster(booster);
    m_ready = tool;

    setUsable(m_shovelButton.ButtonHolder(), !legendary);
    if (m_legendaryShovelBooster) setUsable(m_legendaryShovelBooster->ButtonHolder(), legendary);
    m_board->hud().OnShovelSelected();
    m_pickaxeDarkScreenController.Activate();
    updateButtons();
}

void LevelTools::disarm() {
    if (m_board) {
        m_board->board()->boosters().SetActiveBooster(nullptr);
        m_board->hud().OnShovelDeSelected();
    }
    m_ready = m_striking = {};
    setUsable(m_shovelButton.ButtonHolder(), true);
    if (m_legendaryShovelBooster) setUsable(m_legendaryShovelBooster->ButtonHolder(), true);
    m_pickaxeDarkScreenController.Deactivate();
    updateButtons();
}
