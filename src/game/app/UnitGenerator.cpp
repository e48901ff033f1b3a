#include "app/UnitGenerator.h"

#include "text/Text.h"
#include "ui/LocalizationManager.h"

UnitGenerator::UnitGenerator(
    Whiteboard& whiteboard, MonotonicTimer& clock, std::function<void()> save, const Rule& rule)
    : whiteboard_(whiteboard),
      clock_(clock),
      save_(std::move(save)),
      rule_(rule),
      count_(whiteboard.GetData(rule.count)),
      next_(whiteboard.GetData(rule.nextTime)) {}

void UnitGenerator::chargeUnfinishedLevel() {
    if (count() == rule_.maximum) next_->SetValue(whiteboard_.valueOf(rule_.levelStart) + rule_.seconds);
    takeOne();
}

void UnitGenerator::takeOne() {
    if (count() > 0) count_->add(-1);
}

void UnitGenerator::begin() {
    creditDue();
    count_->OnValueChange.connect(this, &UnitGenerator::onCountChanged);
}

void UnitGenerator::creditDue() {
    const std::int64_t late = std::int64_t{now()} - next_->Value();
    if (!isFull() && late >= 0) {
        const std::int64_t missing = std::int64_t{rule_.maximum} - count();
        const std::int64_t due = std::min(late / rule_.seconds + 1, missing);
        next_->add(due * rule_.seconds);
        count_->add(due);
    }
    if (isFull())
        next_->SetValue(now());
    else
        startCountdown(next_->Value() - now());
    save();
}

void UnitGenerator::startCountdown(int seconds) {
    clock_->RemoveCallback(callback_);
    next_->SetValue(now() + std::min(seconds, rule_.seconds));
    callback_ = clock_->AddCallback(std::int64_t{next_->Value()} * 1000, [self = Ref(this)] {
        if (!self) return;
        self->callback_ = MonotonicTimer::UNDEFINED_ID;
        self->count_->OnValueChange.disconnect(
            self.get(), &UnitGenerator::onCountChanged);  // it would begin a countdown
        self->begin();
    });
}

void UnitGenerator::stopCountdown() {
    next_->SetValue(now());
    clock_->RemoveCallback(std::exchange(callback_, MonotonicTimer::UNDEFINED_ID));
}

// One more that is lost doesn't make the player wait anew for the one on its way.
void UnitGenerator::onCountChanged() {
    if (isFull())
        stopCountdown();
    else if (callback_ == MonotonicTimer::UNDEFINED_ID)
        startCountdown(rule_.seconds);
    save();
}

int UnitGenerator::remainingTime() {
    if (isFull()) return 0;
    if (next_->Value() - rule_.seconds > now()) startCountdown(rule_.seconds);  // the clock was set back
    return next_->Value() - now();
}

int UnitGenerator::getFullRefillRemainingTimeSec() {
    if (isFull()) return 0;
    return withinValue((std::int64_t{rule_.maximum} - count() - 1) * rule_.seconds + remainingTime());
}

std::string countdownText(int seconds) {
    const int hours = seconds / 3600, minutes = seconds / 60 % 60;
    return hours > 0 ? fillText("{0:00}:{1:00}:{2:00}", hours, minutes, seconds % 60)
                     : fillText("{0:00}:{1:00}", minutes, seconds % 60);
}

std::string timeLeftText(int seconds) {
    const int minutes = seconds / 60, hours = minutes / 60, days = hours / 24;
    return days > 0    ? fillText(L::t("{0}d:{1}h"), days, hours % 24)
           : hours > 0 ? fillText(L::t("{0}h:{1}m"), hours, minutes % 60)
                       : fillText(L::t("{0}m:{1}s"), minutes, seconds % 60);
}
