#include "widgets/Countdown.h"

#include "base/Log.h"
#include "player/PlayerState.h"
#include "text/Text.h"
#include "ui/Text.h"
#include "widgets/LocalizationManager.h"

std::string countdownText(int seconds) {
    const int hours = seconds / 3600, minutes = seconds / 60 % 60;
    return hours > 0 ? fillText("{0:00}:{1:00}:{2:00}", hours, minutes, seconds % 60)
                     : fillText("{0:00}:{1:00}", minutes, seconds % 60);
}

std::string Quorb::Utils::formatTime(std::int64_t seconds) {
    const std::int64_t hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
    return hours > 0 ? fillText("{0}:{1,2:D2}:{2,2:D2}", hours, minutes, seconds % 60)
                     : fillText("{0}:{1,2:D2}", minutes, seconds % 60);
}

std::string timeLeftText(int seconds) {
    const int minutes = seconds / 60, hours = minutes / 60, days = hours / 24;
    return days > 0    ? fillText(L::t("{0}d:{1}h"), days, hours % 24)
           : hours > 0 ? fillText(L::t("{0}h:{1}m"), hours, minutes % 60)
                       : fillText(L::t("{0}m:{1}s"), minutes, seconds % 60);
}

void CountdownText::start() {
    if (!object().get<Text>()) logError("{}: Text component missing !!", object().path());
    frame();
}

void CountdownText::frame() {
    Text* shown = object().get<Text>();
    if (!shown) return;
    if (std::optional<std::string> now = text()) shown->setText(std::move(*now));
}

std::optional<std::string> Countdown::text() {
    const MonotonicTimer* clock = scene().shared<PlayerState>().clock.get();
    if (!clock || !m_endsAt) return std::nullopt;
    const int left = *m_endsAt - clock->getTotalSecondsNow();
    if (left < 0 && !std::exchange(m_finished, true)) OnFinish();
    return timeLeftText(std::max(left, 0));
}
