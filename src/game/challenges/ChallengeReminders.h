#pragma once

#include "Feature.h"

class NotificationsManager;

// The device reminds whoever is away of a daily task that he has begun, six hours later, if there is time left for it then.
class ChallengeReminders : public Feature {
public:
    explicit ChallengeReminders(Heart& game) : m_game(game) {}
    void begin() override;

private:
    void plan(NotificationsManager& plan);

    Heart& m_game;
};
