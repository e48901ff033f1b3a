#pragma once

#include "base/Event.h"
#include "scene/Component.h"
#include "scene/Values.h"

// What screens show of lives and lanterns.

// "05:09", from an hour on "01:05:09".
std::string countdownText(int seconds);
std::string timeLeftText(int seconds);  // its two largest units: "1d:2h", "5m:0s"

// Writes into the text beside it how long the next one takes, or "FULL".
class CountdownText : public Component {
protected:
    void start() override;
    void frame() override;
    virtual std::optional<std::string> text() = 0;  // none: leaves what is there
};

// The time until a moment that code names, in seconds of the game's clock.
class Countdown : public CountdownText {
public:
    void setEnd(int endsAt) { m_endsAt = endsAt, m_finished = false; }
    Event<> OnFinish;  // once

protected:
    std::optional<std::string> text() override;

private:
    std::optional<int> m_endsAt;
    bool m_finished = false;
};

// Infinite lives show how long they last; the island hears when they begin and end.
class LivesTime : public CountdownText {
protected:
    std::optional<std::string> text() override;

private:
    bool m_infiniteLives = false;
};

class LanternsTime : public CountdownText {
protected:
    std::optional<std::string> text() override;
};

// Its object is there only when lives are counted.
class InfiniteLifeActivity : public Component {
protected:
    void wake() override;
};

// Shows one of two objects, by whether infinite lives run.
class InfiniteLifeComponent : public Component {
public:
    Ref<SceneObject> m_lives, m_infiniteLives;
    static constexpr auto record() {
        return fields(field(&InfiniteLifeComponent::m_lives, "m_lives"),
            field(&InfiniteLifeComponent::m_infiniteLives, "m_infiniteLives"));
    }

protected:
    void wake() override;

private:
    void show(bool infinite);
};
