#pragma once

#include "events/EventTypes.h"
#include "scene/ComponentType.h"
#include "ui/Button.h"
#include "ui/CanvasGroup.h"
#include "ui/Text.h"
#include "widgets/Countdown.h"
#include "widgets/ProgressBars.h"

class GameEvent;

// Components by which templates show live events. Each names its event by `type`. Without a game, when a
// template is only looked at, they change nothing.

// ---- Times --------------------------------------------------------------------------------------

class GameEventTime : public CountdownText {
public:
    RECORD(GameEventTime, type)

protected:
    std::optional<std::string> text() override;
    [[nodiscard]] virtual std::string textOf(const GameEvent& event) = 0;
    EventType type = EventType::UNDEFINED;
};

// How long the event still runs.
class GameEventTimer : public GameEventTime {
    std::string textOf(const GameEvent& event) override;
};

// How long the event still runs, for the island's buttons. Unlike GameEventTimer, it doesn't say "RESULTS"
// after the end.
class EventsTimeLeftUIProgress : public GameEventTime {
    std::string textOf(const GameEvent& event) override;
};

// How long a run of the event lasts.
class GameEventDuration : public GameEventTime {
public:
    static constexpr auto record() {
        using G = GameEventDuration;
        return fields(fieldsOf<GameEventTime>(), field(&G::GameEventObject, "GameEventObject"));
    }

private:
    std::string textOf(const GameEvent& event) override;
    Ref<SceneObject> GameEventObject;  // hidden when there is no run
};

// How long it is until the event begins.
class GameEventStartTimer : public GameEventTime {
public:
    static constexpr auto record() {
        using G = GameEventStartTimer;
        return fields(fieldsOf<GameEventTime>(), field(&G::GameEventObject, "GameEventObject"),
            field(&G::OnEventStarted, "OnEventStarted"));
    }

protected:
    void start() override;

private:
    std::string textOf(const GameEvent& event) override;
    Ref<SceneObject> GameEventObject;  // hidden while the time isn't known
    Ref<Button> OnEventStarted;        // is pressed when the event begins
    bool m_waits = false;
};

// ---- What changes with an event -----------------------------------------------------------------

class GameEventFollower : public Component {
protected:
    void start() override;
    virtual void show(const GameEvent& event) = 0;  // called at the start, and after each change of the event
    EventType type = EventType::UNDEFINED;
};

// Shows an object while the event can be won, or only while it can't.
class GameEventActivity : public GameEventFollower {
public:
    static constexpr auto record() {
        using G = GameEventActivity;
        return fields(field(&G::type, "type"), field(&G::GameEventObject, "GameEventObject"),
            field(&G::DisableOnActive, "DisableOnActive"));
    }

private:
    void show(const GameEvent& event) override;
    Ref<SceneObject> GameEventObject;
    bool DisableOnActive = false;
};

// Shows on the event's button one of several objects, by the number of chests that are open already.
class SpecialGmaeEventIcom : public GameEventFollower {
public:
    static constexpr auto record() {
        using S = SpecialGmaeEventIcom;
        return fields(field(&S::type, "type"), field(&S::progressChestObjects, "progressChestObjects"));
    }

private:
    void show(const GameEvent& event) override;
    std::vector<Ref<SceneObject>> progressChestObjects;
};

// Shows a decoration during the holiday that it is named after. At other times it hides its canvas group or,
// without one, the object's children.
class HolidaySkin : public GameEventFollower {
public:
    HolidaySkin() { type = EventType::HOLIDAY_SKIN; }
    static constexpr auto record() { return fields(field(&HolidaySkin::EventName, "EventName")); }

private:
    void show(const GameEvent& event) override;
    std::string EventName;
};

// ---- How far the player is ----------------------------------------------------------------------

// Shows how far the player is in an event. Either code hands the event over, or the template names it.
class EventProgress : public Component {
public:
    virtual void setGameEvent(const GameEvent& event) = 0;

protected:
    void start() override;
    EventType type = EventType::UNDEFINED;
};

// A bar that shows how far the player is on the way to the last chest, with the main prize of each chest at
// its place. With a `progressDelay` the bar first waits so many seconds, then fills before the player's eyes
// and ends with a spark.
class SpecialEventUIProgress : public EventProgress {
public:
    void setGameEvent(const GameEvent& event) override;
    static constexpr auto record() {
        using S = SpecialEventUIProgress;
        return fields(field(&S::type, "type"), field(&S::progressBar, "progressBar"),
            field(&S::progressDelay, "progressDelay"), field(&S::progressSpark, "progressSpark"),
            field(&S::amount, "amount"), field(&S::prize, "prize"));
    }

private:
    void fill(int value, int highest);
    Ref<ProgressBarAnimation> progressBar;
    std::optional<float> progressDelay;
    Ref<SceneObject> progressSpark;
    Ref<Text> amount;
    Ref<SceneObject> prize;  // is copied for each chest
};

// Shows how many levels the player has won in a row. There is an object for each number, and only the one for
// the player's number is visible. The last object also stands for all higher numbers.
class WinStreakEventUIProgress : public EventProgress {
public:
    void setGameEvent(const GameEvent& event) override;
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
