#include "widgets/LivesDisplay.h"

#include "player/PlayerState.h"
#include "widgets/LocalizationManager.h"

std::optional<std::string> LivesTime::text() {
    PlayerState& player = scene().shared<PlayerState>();
    LivesGenerator* lives = player.livesGenerator.get();
    if (!lives) return std::nullopt;
    const int infinite = lives->getInfinitLivesRemainingTimeSec();
    if (m_infiniteLives != (infinite > 0)) {
        m_infiniteLives = infinite > 0;
        player.OnInfiniteLivesChange(*m_infiniteLives);
    }
    if (infinite > 0) return countdownText(infinite);
    return lives->isFull() ? L::t("FULL") : countdownText(lives->GetLifeRemainingTime());
}

std::optional<std::string> LanternsTime::text() {
    const PlayerState& player = scene().shared<PlayerState>();
    LanternsGenerator* lanterns = player.lanternsGenerator.get();
    if (!lanterns) return std::nullopt;
    if (lanterns->isFull()) return L::t("FULL");
    const int left = lanterns->GetLanternRemainingTime();
    const bool tooLate = player.cavernTimeLeft && player.cavernTimeLeft() < left;
    return countdownText(tooLate ? 0 : left);
}

void InfiniteLifeActivity::wake() {
    const LivesGenerator* lives = scene().shared<PlayerState>().livesGenerator.get();
    object().setActive(!lives || !lives->isInfiniteLives());
}

void InfiniteLifeComponent::wake() {
    PlayerState& player = scene().shared<PlayerState>();
    player.OnInfiniteLivesChange.connect(this, &InfiniteLifeComponent::show);
    show(player.livesGenerator && player.livesGenerator->isInfiniteLives());
}

void InfiniteLifeComponent::show(bool infinite) {
    if (m_lives) m_lives->setActive(!infinite);
    if (m_infiniteLives) m_infiniteLives->setActive(infinite);
}
