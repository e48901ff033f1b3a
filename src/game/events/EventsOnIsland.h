#pragma once

#include "Feature.h"
#include "events/EventsBallanceData.h"

class GameEvent;
class GameEventsManager;
class MetaGame;

// Shows guests on the island while some events run. Each guest stands beside a thing that the player has
// already mended.
class EventsOnIsland : public Feature {
public:
    explicit EventsOnIsland(Heart& game) : m_game(game) {}
    void begin() override;

private:
    struct Guest {
        const GameEvent& event;
        GameEventsMetaGameBallanceData::EventMetaGameItem place;
        bool comes = false;  // enters before the player's eyes
        Ref<SceneObject> object = {};
    };
    void expect(Guest& guest);
    void AddMetaGameObject(Guest& guest) const;
    static void leave(const Guest& guest);

    Heart& m_game;
    std::vector<std::unique_ptr<Guest>> m_guests;
};
