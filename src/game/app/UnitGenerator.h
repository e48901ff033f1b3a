#pragma once

#include "app/MonotonicTimer.h"
#include "app/Whiteboard.h"

// Something that the player has up to a number of, and that comes back one by one: lives and lanterns. The count and the
// time of the next one are in the whiteboard, so they also come back while the program is closed.
class UnitGenerator : public Tracked {
public:
    struct Rule {
        WhiteboardPredefinedId count, nextTime, levelStart;
        int maximum;
        int seconds;  // for each
    };

    [[nodiscard]] int count() const { return count_->Value(); }
    [[nodiscard]] bool isFull() const { return count() >= rule_.maximum; }
    [[nodiscard]] bool isGeneratingNow() { return remainingTime() > 0; }
    [[nodiscard]] int refillAmount() const { return isFull() ? 0 : rule_.maximum - count(); }
    [[nodiscard]] int remainingTime();  // seconds to the next one
    [[nodiscard]] int getFullRefillRemainingTimeSec();

    void add(int units) { count_->add(units); }
    void refill() { count_->SetValue(std::max(count(), rule_.maximum)); }  // what was given beyond it stays

protected:
    UnitGenerator(
        Whiteboard& whiteboard, MonotonicTimer& clock, std::function<void()> save, const Rule& rule);
    ~UnitGenerator() override {
        if (clock_) clock_->RemoveCallback(callback_);
    }

    void chargeUnfinishedLevel();  // the level that the last run ended in
    void begin();                  // brings everything up to now, and from then on follows the count
    void takeOne();
    [[nodiscard]] int now() const { return clock_->getTotalSecondsNow(); }
    void save() const { save_(); }

    Whiteboard& whiteboard_;

private:
    void creditDue();
    void startCountdown(int seconds);
    void stopCountdown();
    void onCountChanged();

    Ref<MonotonicTimer> clock_;
    std::function<void()> save_;
    Rule rule_;
    WhiteboardEntry count_, next_;
    int callback_ = MonotonicTimer::UNDEFINED_ID;
};

// "05:09", from an hour on "01:05:09".
std::string countdownText(int seconds);
std::string timeLeftText(int seconds);  // its two largest units: "1d:2h", "5m:0s"
