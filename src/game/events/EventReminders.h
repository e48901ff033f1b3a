#pragma once

#include "Feature.h"

class NotificationsManager;

// Lets the device tell a player who is away when a live event begins, and some hours before it ends.
class EventReminders : public Feature {
public:
    explicit EventReminders(Heart& game) : m_game(game) {}
    void begin() override;

private:
    void plan(NotificationsManager& plan);

    Heart& m_game;
};
