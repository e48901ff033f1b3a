#pragma once

#include "player/MonotonicTimer.h"
#include "player/Whiteboard.h"

// Lives or lanterns: the player has a limited number of them, and used ones come back one by one, as energy
// does in other games. The count and the time of the next one are in the whiteboard, so they also come back
// while the program is closed.
class UnitGenerator : public Tracked {
public:
    struct Rule {
        WhiteboardPredefinedId count, nextTime, levelStart;
        int maximum;
        int seconds;  // until one comes back
    };

    [[nodiscard]] int count() const { return m_count->Value(); }
    [[nodiscard]] bool isFull() const { return count() >= m_rule.maximum; }
    [[nodiscard]] bool isGeneratingNow() { return remainingTime() > 0; }
    [[nodiscard]] int refillAmount() const { return isFull() ? 0 : m_rule.maximum - count(); }
    [[nodiscard]] int remainingTime();  // seconds to the next one
    [[nodiscard]] int getFullRefillRemainingTimeSec();

    void add(int units) { m_count->add(units); }
    // Fills the count up to the maximum. A count above the maximum stays as it is.
    void refill() { m_count->SetValue(std::max(count(), m_rule.maximum)); }

protected:
    UnitGenerator(
        Whiteboard& whiteboard, MonotonicTimer& clock, std::function<void()> save, const Rule& rule);

    void chargeUnfinishedLevel();  // takes one for the level in which the last run ended
    void begin();                  // adds what has come back since, and from then on follows the count
    void takeOne();
    [[nodiscard]] int now() const { return m_clock->getTotalSecondsNow(); }
    void save() const { m_save(); }

    Whiteboard& m_whiteboard;

private:
    void creditDue();
    void startCountdown(int seconds);
    void stopCountdown();
    void onCountChanged();

    Ref<MonotonicTimer> m_clock;
    std::function<void()> m_save;
    Rule m_rule;
    WhiteboardEntry m_count, m_next;
    int m_callback = MonotonicTimer::UNDEFINED_ID;
};
