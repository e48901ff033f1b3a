#pragma once

#include "events/EventRow.h"

class GameEventsManager;
class Heart;

// The points that the running level has brought for events that count more than wins. The events get them
// once the level is won.
class LevelPoints {
public:
    LevelPoints(Heart& game, GameEventsManager& events);

    [[nodiscard]] int of(EventType type) const;
    void credit();      // the level is won; its feast has still to come
    void endOfFeast();  // the feast is over, or was skipped

private:
    struct Rule : LevelPointRule {
        EventType type;
    };
    void begin();
    void add(EventType type, int points) { m_points[type] += points; }
    void onPowerUpExplode(EPieceType powerUp, int& shown);
    void onPearlExplode(int& shown);

    Heart& m_game;
    GameEventsManager& m_events;
    std::vector<Rule> m_rules;
    FileMap<EventType, int> m_points;
    int m_rainbowInFeast = 0;
};
