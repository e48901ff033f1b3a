#include "level/LevelTools.h"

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

// A tool that isn't to be had just now.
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
    const bool moves =
        !m_board || m_board->view().pacer().DrawInProgress() || m_game.WinAnimationIsInProgress;
    if (moves) logInfo("UNABLE TO SELECT THE BOOSTER");
    return moves;
}

// ---- Buttons -------------------------------------------------------------------------------------------------------

void LevelTools::handleShovelClick() {
    if (busy()) return;
    using enum BoosterButton::State;
    if (m_shovelButton.state() == Selected)
        disarm();
    else if (m_shovelButton.state() == Add)
        OpenPopupAddBooster();
    else if (m_shovelButton.state() == Amount && m_shovelButton.CanBeSelected(m_board->board()))
        arm(BoosterKind::shovel);
}

void LevelTools::handleLegendaryShovelClick() {
    if (busy() || !m_legendaryShovelBooster) return;
    if (m_legendaryShovelBooster->Selected())
        disarm();
    else if (m_legendaryShovelBooster->CanBeSelected(m_board->board()))
        arm(BoosterKind::legendaryShovel);
}

// One that is only to be had for money goes out of reach once the level doesn't count any more.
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

// ---- In the player's hand ------------------------------------------------------------------------------------------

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
