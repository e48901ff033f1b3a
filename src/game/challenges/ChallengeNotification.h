#pragma once

#include "challenges/ChallengesManager.h"

// Shows at the island's upper edge, for a moment, that a daily task is new, has come further, or is
// done. It takes no presses.
class ChallengeNotification : public Tracked {
public:
    ChallengeNotification(Heart& game, const ChallengesManager& challenges)
        : m_game(game), m_challengesManager(challenges) {}
    ~ChallengeNotification() override { close(); }

    void CreateNotification(const ChallengesManager::Challenge& challenge, int now, int before);
    void close();  // at once

private:
    void setProgress(const SceneObject& bar, int from, int to, int all) const;

    Heart& m_game;
    const ChallengesManager& m_challengesManager;
    Ref<SceneObject> m_ui;
};
