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
#include "ui/CanvasGroup.h"
#include "ui/PopupsManager.h"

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
      m_shovelButton(stockBooster("04"), *levelUI.find("BoostersMain/BoosterHolder04"), game.whiteboard),
      m_shovelObject(board.view().remember(*m_shovelButton.ButtonHolder())),
      m_pickaxeDarkScreenController(mainUI, levelUI, game.assetManager) {
    if (game.whiteboard.valueOf(LEGENDARY_SHOVEL) > 0) {
        SceneObject& holder = *levelUI.find("BoostersMain/BoosterHolder05");
        m_legendaryShovelBooster.emplace(holder, game.whiteboard);
        m_legendaryShovelObject = board.view().remember(holder);
    }
    updateButtons();
    game.whiteboard.GetData(PICKAXE_COUNT)->OnValueChange.connect(this, &LevelTools::updateButtons);
}

void LevelTools::updateButtons() {
    m_shovelButton.UpdateState();
    if (SceneObject* holder = m_shovelButton.ButtonHolder())
        holder->setActive(m_shovelButton.state() != BoosterButton::State::Locked);
}

ViewObject LevelTools::button(BoosterKind tool) const {
    return tool == BoosterKind::shovel ? m_shovelObject : m_legendaryShovelObject;
}

bool LevelTools::busy() const {
    return !m_board || m_board->view().pacer().DrawInProgress() || m_game.WinAnimationIsInProgress;
}

bool LevelTools::refuses() const {
    if (busy()) logInfo("UNABLE TO SELECT THE BOOSTER");
    return busy();
}

// ---- Buttons ------------------------------------------------------------------------------------

void LevelTools::handleShovelClick() {
    using enum BoosterButton::State;
    if (m_shovelButton.state() == Amount || strikes())
        takeUp(BoosterKind::shovel);
    else if (m_shovelButton.state() == Selected)
        putAway();
    else if (m_shovelButton.state() == Add && !refuses())
        OpenPopupAddBooster();
}

void LevelTools::handleLegendaryShovelClick() {
    if (!m_legendaryShovelBooster) return;
    if (!m_legendaryShovelBooster->Selected() || strikes())
        takeUp(BoosterKind::legendaryShovel);
    else
        putAway();
}

bool LevelTools::holdsOne() const {
    return m_shovelButton.selected || (m_legendaryShovelBooster && m_legendaryShovelBooster->Selected());
}

// Whether a tool comes down on the board. A press meanwhile asks for the next tool.
bool LevelTools::strikes() const { return holdsOne() && m_board && !m_board->board()->boosters().active(); }

void LevelTools::takeUp(BoosterKind tool) {
    m_awaited = tool;
    takeUpAwaited();
}

void LevelTools::takeUpAwaited() {
    if (!m_awaited || !m_board) return;
    Quorb::Board& board = *m_board->board();
    const bool isOver = m_game.WinAnimationIsInProgress || board.IsGameFinished() ||
                        board.goals().IsAllGoalsCompleted() || m_game.feature<LevelManager>()->HasOpenPopup();
    if (isOver || (!strikes() && (holdsOne() || !has(*m_awaited)))) return forgetPress();
    const bool canStrike = !holdsOne() && !busy() && board.turns().canMove() && has(*m_awaited, &board);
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

// Answers a press on the button of the armed tool: puts the tool away. Two quick presses, however, mean that
// the player wants the tool, so the second one leaves it armed.
void LevelTools::putAway() {
    constexpr Seconds secondPress = 0.35;
    if (refuses()) return;
    if (m_game.engine.clock.real() - m_armedAt >= secondPress) disarm();
}

bool LevelTools::stepBack() {
    if (nextIsFree) return false;
    if (std::exchange(m_awaited, {}).has_value()) return true;
    if (!holdsOne() || strikes()) return false;
    disarm();
    return true;
}

// Once the level no longer counts, no tool is sold for it: the button is greyed out instead.
void LevelTools::OpenPopupAddBooster() {
    const auto& level = *m_game.feature<LevelManager>();
    if (!level.counts()) return setUsable(m_shovelButton.ButtonHolder(), false);
    const auto takeOne = [this] {
        if (m_shovelButton.CanBeSelected(m_board->board())) arm(BoosterKind::shovel);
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
    booster->OnActivate = [self = Ref(this), stock = legendary ? LEGENDARY_SHOVEL : PICKAXE_COUNT] {
        if (!self) return;
        if (!std::exchange(self->nextIsFree, false)) self->m_game.feature<LevelManager>()->useUp(stock);
        self->disarm();
    };
    board.boosters().SetActiveBooster(booster);
    m_armedAt = m_game.engine.clock.real();

    m_shovelButton.selected = !legendary;
    if (m_legendaryShovelBooster) m_legendaryShovelBooster->SetState(legendary);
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
    m_shovelButton.selected = false;
    if (m_legendaryShovelBooster) m_legendaryShovelBooster->SetState(false);
    setUsable(m_shovelButton.ButtonHolder(), true);
    if (m_legendaryShovelBooster) setUsable(m_legendaryShovelBooster->ButtonHolder(), true);
    m_pickaxeDarkScreenController.Deactivate();
    updateButtons();
}
