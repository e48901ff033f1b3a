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

// It refills the lives itself, and stays.
void MetaGame::createOutOfLivesPopup() {
    using enum OutOfLivesPopupResultEventArg::Action;
    if (auto* popup =
            m_outOfLivesPopup.make<OutOfLivesPopup>({{Retry, [this] { PlayRegularLevels(); }}, {Close}},
                m_assetManager, m_whiteboard, *Game::instance->purchaseManager))
        popup->Show();
}

void MetaGame::createComingSoonPopup() {
    using enum ComingSoonPopupResultEventArg::Action;
    if (auto* popup = m_comingSoonPopup.make<ComingSoonPopup>({{Close}}, m_assetManager)) popup->Show();
}
