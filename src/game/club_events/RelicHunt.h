#pragma once

#include "Feature.h"
#include "events/EventTypes.h"

class GameEventsManager;

// Each won level brings a relic while the player takes part in the event. The fewer tries it took, the more
// precious the relic.
class RelicHunt : public Feature {
public:
    explicit RelicHunt(Heart& game) : m_game(game) {}
    void begin() override;
    // The relic that the last won level has brought, if any.
    [[nodiscard]] std::optional<ScoreRelic> found() const {
        return m_broughtOne ? std::optional(m_found) : std::nullopt;
    }

private:
    [[nodiscard]] static ScoreRelic relicOf(int attempt);
    void addRelic(int attempt);
    void showFound(const SceneObject& in) const;
    void addStake();

    Heart& m_game;
    GameEventsManager* m_events = nullptr;
    ScoreRelic m_found{};
    bool m_broughtOne = false;  // whether the level that was won last has brought a relic
    int m_attempt = 1;          // the number of the try that is being played
};
