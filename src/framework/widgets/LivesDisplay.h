#pragma once

#include "scene/Values.h"
#include "widgets/Countdown.h"

// What screens show of lives and lanterns.

// Shows the time until the next life, or "FULL". While infinite lives run, it shows how long they still last.
// It also raises OnInfiniteLivesChange when they begin and end.
class LivesTime : public CountdownText {
protected:
    std::optional<std::string> text() override;

private:
    std::optional<bool> m_infiniteLives;  // whether they ran at the last look
};

class LanternsTime : public CountdownText {
protected:
    std::optional<std::string> text() override;
};

// Hides its object if infinite lives run when it wakes: lives aren't counted then.
class InfiniteLifeActivity : public Component {
protected:
    void wake() override;
};

// Shows one of two objects, by whether infinite lives run.
class InfiniteLifeComponent : public Component {
public:
    Ref<SceneObject> m_lives, m_infiniteLives;
    RECORD(InfiniteLifeComponent, m_lives, m_infiniteLives)

protected:
    void wake() override;

private:
    void show(bool infinite);
};
