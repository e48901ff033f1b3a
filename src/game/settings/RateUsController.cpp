#include "settings/RateUsController.h"

#include "Engine.h"
#include "IslandMoments.h"
#include "LevelMoments.h"
#include "player/ids/StoryIds.h"
#include "popups/PopupID.h"
#include "settings/RateUsPopup.h"

using enum WhiteboardPredefinedId;

RateUsController::RateUsController(Heart& game)
    : m_game(game),
      m_level(game.whiteboard.GetData(WIN_LEVEL_NUMBER_TO_SHOW_RATE_US)),
      m_due(game.whiteboard.GetData(SHOW_RATE_US_POPUP)) {
    if (game.engine.settings.storeId.empty()) return;  // there is no store to send anybody to
    game.popups.AddApplicant(*this, PopupID::CanvasRateUs, [this] { open(); });
    game.levelMoments.won.connect(*this, [this](const PlayedLevel&) { OnLevelComplete(); });
    game.islandMoments.shown.connect(*this, [this](int) { OnSwitchToMetaGame(); });
}

void RateUsController::OnLevelComplete() {
    if (m_game.whiteboard.valueOf(CURRENT_LEVEL) == m_level->Value()) m_due->SetValue(1);
}

void RateUsController::OnSwitchToMetaGame() {
    if (m_due->Value() == 1) SetAutoOpenPopupID(PopupID::CanvasRateUs);
}

void RateUsController::OnShowRateUs() { m_due->SetValue(0); }

void RateUsController::UpdateWinLevelNumberToShowRateUsPopup() {
    constexpr int LEVEL_A = 24, LEVEL_B = 39, then = 20;
    const int level = m_level->Value();
    m_level->SetValue(level < LEVEL_A ? LEVEL_A : level < LEVEL_B ? LEVEL_B : level + then);
    m_game.SaveWhiteboardData();
}

void RateUsController::neverAgain() {
    m_level->SetValue(-1);
    m_game.SaveWhiteboardData();
}

void RateUsController::open() {
    auto* popup = m_popup.make<RateUsPopup>({{RateUsPopup::Action::Close}}, m_game, *this);
    if (popup) popup->Show();
}
