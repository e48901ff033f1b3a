#pragma once

#include "Feature.h"
#include "popups/OwnedPopup.h"

class GameEvent;
class ShelfButton;
enum class EventType;

// Leaves an announcement that opens by itself only one way out, which leads into the event. The back key
// takes it, too.
void leadOnlyIntoEvent(const SceneObject& announcement);

// Closes a popup that tells of the event's present run when that is over. Of a run to come one may read on.
void closeWithRun(SceneObject& shown, OwnedPopup& popup, const GameEvent& event);

// Announces the live events that the player plays alone. The announcement opens by itself when an event of
// its kind runs for the first time, and whenever the player presses its button on the island. The button
// shows how long the event still runs, and how far he is on the way to the event's next chest.
class EventAnnouncements : public Feature {
public:
    explicit EventAnnouncements(Heart& game) : m_game(game) {}
    void begin() override;
    void explain(const GameEvent& event);  // opens the event's guide

private:
    void add(GameEvent& event);
    void open(GameEvent& event, bool asked);
    void refresh(const GameEvent& event, ShelfButton& button) const;

    Heart& m_game;
    OwnedPopup m_popup, m_guide;
};
