#include "level/OutOfLivesPopup.h"

#include "Game.h"
#include "content/AssetKeys.h"
#include "player/PurchaseManager.h"
#include "ui/PopupsManager.h"

using enum OutOfLivesPopupResultEventArg::Action;
using enum WhiteboardPredefinedId;

void OutOfLivesPopup::Show() {
    open(OUT_OF_LIVES_POPUP, {{"ButtonRefill", [this] { refill(); }}, {"ButtonClose", [this] { close(); }}});
    m_whiteBoard.GetData(LIVES)->OnValueChange.connect(this, &OutOfLivesPopup::livesChanged);
}

void OutOfLivesPopup::Hide() {
    m_whiteBoard.GetData(LIVES)->OnValueChange.disconnect(this, &OutOfLivesPopup::livesChanged);
    IPopup::Hide();
}

void OutOfLivesPopup::refill() {
    if (!m_purchaseManager.Purchase(PurchaseItem::REFILL_LIVES)) popups().OpenBankPopup();
}

void OutOfLivesPopup::close() {
    const Ref<OutOfLivesPopup> self = this;
    if (Game& game = *Game::instance; game.Mode() == GameMode::Core) {
        game.PlayerWonQuorb = PlayerQuorbOutcome::Lost;
        game.BackFromLevelToMeta();
    }
    if (self) OnResult({Close});
}

void OutOfLivesPopup::livesChanged(WhiteboardData& lives) {
    if (lives.Value() >= 1) OnResult({Retry});
}
