#include "events/WinStreak.h"

#include "LevelMoments.h"
#include "events/ChestBoostersReward.h"
#include "events/GameEventsManager.h"
#include "level/LevelManager.h"

WinStreak::WinStreak(Heart& game) : m_game(game) {
    game.levelMoments.beforeBoosters.connect(
        *this, [this](const HeldMoment::GoOn& goOn) { openChest(goOn); });
    game.levelMoments.cleared.connect(*this, [this] { m_chestBoostersReward.close(); });
}

void WinStreak::begin() { m_events = m_game.feature<GameEventsManager>(); }

void WinStreak::openChest(const std::function<void()>& goOn) {
    using Action = ChestBoostersRewardResultEventArg::Action;
    const Chest* chest = m_events->getRewardChest(EventType::WIN_STREAK);
    auto* popup = chest ? m_chestBoostersReward.make<ChestBoostersReward>(
                              {{Action::Close, goOn}}, *m_game.feature<LevelManager>(), *chest)
                        : nullptr;
    if (!popup) return goOn();
    OnChest(popup->boosters());
    popup->Show();
}
