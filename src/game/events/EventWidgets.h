#pragma once

#include "events/EventTypes.h"
#include "scene/ComponentType.h"
#include "ui/Countdown.h"
#include "ui/Image.h"
#include "ui/Text.h"

class GameEvent;

// What templates show live events with.

// Shows an object while the event is to be won, or while it isn't.
class GameEventActivity : public Component {
public:
    RECORD(GameEventActivity, type, GameEventObject, DisableOnActive)

protected:
    void start() override;

private:
    void show(const GameEvent& event) const;

    EventType type = EventType::UNDEFINED;
    Ref<SceneObject> GameEventObject;
    bool DisableOnActive = false;
};

// On a text: how long the event still runs.
class GameEventTimer : public CountdownText {
public:
    RECORD(GameEventTimer, type)

protected:
    std::optional<std::string> text() override;

private:
    EventType type = EventType::UNDEFINED;
};

// How far the player is in an event that somebody hands over, or that the template names.
class EventProgress : public Component {
public:
    virtual void setGameEvent(GameEvent& event) = 0;

protected:
    void start() override;
    EventType type = EventType::UNDEFINED;
};

// A bar that fills up to the last chest, with the main prize of each chest at its place.
class SpecialEventUIProgress : public EventProgress {
public:
    void setGameEvent(GameEvent& event) override;
    static constexpr auto record() {
        using S = SpecialEventUIProgress;
        return fields(field(&S::type, "type"), field(&S::progressBar, "progressBar"),
            field(&S::amount, "amount"), field(&S::prize, "prize"));
    }

private:
    Ref<Image> progressBar;
    Ref<Text> amount;
    Ref<SceneObject> prize;  // is copied for each chest
};

// One object for each level won in a row; the last one also stands for more.
class WinStreakEventUIProgress : public EventProgress {
public:
    void setGameEvent(GameEvent& event) override;
    static constexpr auto record() {
        using W = WinStreakEventUIProgress;
        return fields(field(&W::type, "type"), field(&W::progressEventObjects, "progressEventObjects"),
            field(&W::OffsetValue, "OffsetValue"), field(&W::amount, "amount"));
    }

private:
    std::vector<Ref<SceneObject>> progressEventObjects;
    int OffsetValue = 0;
    Ref<Text> amount;  // "3 in a row"
};
