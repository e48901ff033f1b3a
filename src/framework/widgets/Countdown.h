#pragma once

#include "base/Event.h"
#include "scene/Component.h"

// Times as players read them.
std::string countdownText(int seconds);  // "05:09", from an hour on "01:05:09"
std::string timeLeftText(int seconds);   // its two largest units: "1d:2h", "5m:0s"
namespace Quorb::Utils {
std::string formatTime(std::int64_t seconds);  // "5:09", "1:05:09"
}

// Shows in the text beside it how much of a time is left.
class CountdownText : public Component {
protected:
    void start() override;
    void frame() override;
    virtual std::optional<std::string> text() = 0;  // nothing: the text stays as it is
};

// The time until a moment that code names, in seconds of the game's clock.
class Countdown : public CountdownText {
public:
    void setEnd(int endsAt) {
        m_endsAt = endsAt;
        m_finished = false;
    }
    Event<> OnFinish;  // raised once

protected:
    std::optional<std::string> text() override;

private:
    std::optional<int> m_endsAt;
    bool m_finished = false;
};
