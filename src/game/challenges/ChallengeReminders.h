#pragma once

#include "Feature.h"

class NotificationsManager;

// Lets the device remind a player who is away of the daily task that he has begun: six hours after the task
// came, if there is time left for it then.
class ChallengeReminders : public Feature {
public:
    explicit ChallengeReminders(Heart& game) : m_game(game) {}
    void begin() override;

private:
    void plan(NotificationsManager& plan);

    Heart& m_game;
};
