#include "player/UnitGenerator.h"

UnitGenerator::UnitGenerator(
    Whiteboard& whiteboard, MonotonicTimer& clock, std::function<void()> save, const Rule& rule)
    : m_whiteboard(whiteboard),
      m_clock(clock),
      m_save(std::move(save)),
      m_rule(rule),
      m_count(whiteboard.GetData(rule.count)),
      m_next(whiteboard.GetData(rule.nextTime)) {}

void UnitGenerator::chargeUnfinishedLevel() {
    if (count() == m_rule.maximum) m_next->SetValue(m_whiteboard.valueOf(m_rule.levelStart) + m_rule.seconds);
    takeOne();
}

void UnitGenerator::takeOne() {
    if (count() > 0) m_count->add(-1);
}

void UnitGenerator::begin() {
    creditDue();
    m_count->OnValueChange.connect(this, &UnitGenerator::onCountChanged);
}

void UnitGenerator::creditDue() {
    const std::int64_t late = std::int64_t{now()} - m_next->Value();
    if (!isFull() && late >= 0) {
        const std::int64_t missing = std::int64_t{m_rule.maximum} - count();
        const std::int64_t due = std::min(late / m_rule.seconds + 1, missing);
        m_next->add(due * m_rule.seconds);
        m_count->add(due);
    }
    if (isFull())
        m_next->SetValue(now());
    else
        startCountdown(m_next->Value() - now());
    save();
}

void UnitGenerator::startCountdown(int seconds) {
    m_clock->RemoveCallback(m_callback);
    m_next->SetValue(now() + std::min(seconds, m_rule.seconds));
    m_callback = m_clock->AddCallback(*this, std::int64_t{m_next->Value()} * 1000, [self = Ref(this)] {
        if (!self) return;
        self->m_callback = MonotonicTimer::UNDEFINED_ID;
        // Disconnected until begin() connects it again: adding units must not start a countdown.
        self->m_count->OnValueChange.disconnect(self.get(), &UnitGenerator::onCountChanged);
        self->begin();
    });
}

void UnitGenerator::stopCountdown() {
    m_next->SetValue(now());
    m_clock->RemoveCallback(std::exchange(m_callback, MonotonicTimer::UNDEFINED_ID));
}

// Starts the countdown to the next life or lantern, or stops it when none is missing. A countdown that runs
// already goes on when another one is used.
void UnitGenerator::onCountChanged() {
    if (isFull())
        stopCountdown();
    else if (m_callback == MonotonicTimer::UNDEFINED_ID)
        startCountdown(m_rule.seconds);
    save();
}

int UnitGenerator::remainingTime() {
    if (isFull()) return 0;
    if (m_next->Value() - m_rule.seconds > now()) startCountdown(m_rule.seconds);  // the clock was set back
    return m_next->Value() - now();
}

int UnitGenerator::getFullRefillRemainingTimeSec() {
    if (isFull()) return 0;
    return withinValue((std::int64_t{m_rule.maximum} - count() - 1) * m_rule.seconds + remainingTime());
}
