#pragma once

#include "Feature.h"
#include "ui/OwnedPopup.h"

class GameEvent;
class ShelfButton;
enum class EventType;

// An announcement that opens by itself has one way out, for the back key, too: it leads into the event.
void leadOnlyIntoEvent(const SceneObject& announcement);

// Announces the live events that one plays alone: by itself when one of a kind runs for the first
// time, and whenever the player presses its button on the island. The button shows how long the
// event still runs, and how far he is on the way to its next chest.
class EventAnnouncements : public Feature {
public:
    explicit EventAnnouncements(Heart& game) : m_game(game) {}
    void begin() override;
    void explain(const GameEvent& event);  // opens its guide

private:
    void add(GameEvent& event);
    void open(GameEvent& event, bool asked);
    void refresh(const GameEvent& event, ShelfButton& button) const;

    Heart& m_game;
    OwnedPopup m_popup, m_guide;
};
