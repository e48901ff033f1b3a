#include "meta/MetaGame.h"

#include "level/IntroLevelPopup.h"
#include "level/OutOfLivesPopup.h"
#include "meta/ComingSoonPopup.h"

// Ways from the island into a level. Each popup answers once, and is then forgotten from inside its answer.

void MetaGame::PlayRegularLevels() {
    const Game& game = *Game::instance;
    if (game.NoMoreLevels())
        createComingSoonPopup();
    else if (m_whiteboard.valueOf(WhiteboardPredefinedId::LIVES) > 0 ||
             game.livesGenerator->isInfiniteLives())
        createIntroLevelPopup();
    else
        createOutOfLivesPopup();
}

void MetaGame::createIntroLevelPopup() {
    if (m_intoLevelPopup) return;
    m_intoLevelPopup = std::make_unique<IntroLevelPopup>(
        m_assetManager, m_levelBallanceData, *Game::instance->purchaseManager);
    m_intoLevelPopup->Show(false);
    m_intoLevelPopup->OnResult.connect(this, &MetaGame::handleIntroLevelResult);
}

void MetaGame::handleIntroLevelResult(const IntroLevelPopupResultEventArg& result) {
    const auto popup = std::move(m_intoLevelPopup);
    if (!popup) return;
    popup->Hide();
    if (result.action == IntroLevelPopupResultEventArg::Action::Play)
        Game::instance->SwitchToLevel(result.selectedBoosters, result.infiniteBoosters, LevelReason::User,
            nullptr, popup->getGameType());
}

void MetaGame::createOutOfLivesPopup() {
    if (m_outOfLivesPopup) return;
    m_outOfLivesPopup =
        std::make_unique<OutOfLivesPopup>(m_assetManager, m_whiteboard, *Game::instance->purchaseManager);
    m_outOfLivesPopup->OnResult.connect(this, &MetaGame::handleOutOfLivesResult);
    m_outOfLivesPopup->Show();
}

void MetaGame::handleOutOfLivesResult(const OutOfLivesPopupResultEventArg& result) {
    using enum OutOfLivesPopupResultEventArg::Action;
    if (result.action == RefillLives || !m_outOfLivesPopup) return;  // it refills them itself, and stays
    const auto popup = std::move(m_outOfLivesPopup);
    popup->Hide();
    if (result.action == Retry) PlayRegularLevels();
}

void MetaGame::createComingSoonPopup() {
    if (m_comingSoonPopup) return;
    m_comingSoonPopup = std::make_unique<ComingSoonPopup>(m_assetManager);
    m_comingSoonPopup->OnResult.connect(this, &MetaGame::handleComingSoonResult);
    m_comingSoonPopup->Show();
}

void MetaGame::handleComingSoonResult(const ComingSoonPopupResultEventArg& result) {
    const auto popup = std::move(m_comingSoonPopup);
    if (!popup) return;
    popup->Hide();
    if (result.action == ComingSoonPopupResultEventArg::Action::Play) PlayRegularLevels();
}
