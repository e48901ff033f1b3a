/*
 * Turns the player's timers into text and tells others when something has run out or changed.
 * CountdownText asks its subclass for a text in every frame and writes it into the Text beside it;
 * no value means that the old text stays. The subclasses read the shared PlayerState, whose clock
 * and generators may be absent. Some events are raised while the text is made, so they depend on
 * these frames.
 */
#include "ui/LivesDisplay.h"

#include "base/Log.h"
#include "player/PlayerState.h"
#include "text/Text.h"
#include "ui/LocalizationManager.h"
#include "ui/Text.h"

std::string countdownText(int seconds) {
    // For 3725 seconds: hours 1, minutes 62 % 60 = 2, seconds 5, so "01:02:05".
    const int hours = seconds / 3600, minutes = seconds / 60 % 60;
    return hours > 0 ? fillText("{0:00}:{1:00}:{2:00}", hours, minutes, seconds % 60)
                     : fillText("{0:00}:{1:00}", minutes, seconds % 60);
}

std::string timeLeftText(int seconds) {
    const int minutes = seconds / 60, hours = minutes / 60, days = hours / 24;
    // The pattern is translated before the numbers go in, since the key must be the same for each
    // value. 90061 seconds are 25 hours, so "1d:1h"; the rest is dropped, not rounded.
    return days > 0    ? fillText(L::t("{0}d:{1}h"), days, hours % 24)
           : hours > 0 ? fillText(L::t("{0}h:{1}m"), hours, minutes % 60)
                       : fillText(L::t("{0}m:{1}s"), minutes, seconds % 60);
}

void CountdownText::start() {
    if (!object().get<Text>()) logError("{}: Text component missing !!", object().path());
    // Writes at once, so that the template's own text doesn't stand there first.
    frame();
}

void CountdownText::frame() {
    Text* shown = object().get<Text>();
    // Without a Text, text() isn't called either, and the events raised in it stay out.
    if (!shown) return;
    if (std::optional<std::string> now = text()) shown->setText(std::move(*now));
}

std::optional<std::string> Countdown::text() {
    const MonotonicTimer* clock = scene().shared<PlayerState>().clock.get();
    if (!clock || !m_endsAt) return std::nullopt;
    const int left = *m_endsAt - clock->getTotalSecondsNow();
    // At exactly zero it still waits; one second later left is -1 and OnFinish comes. The flag is
    // set before the call, so a listener may use setEnd to start the next countdown.
    if (left < 0 && !std::exchange(m_finished, true)) OnFinish();
    return timeLeftText(std::max(left, 0));
}

std::optional<std::string> LivesTime::text() {
    PlayerState& player = scene().shared<PlayerState>();
    LivesGenerator* lives = player.livesGenerator.get();
    if (!lives) return std::nullopt;
    const int infinite = lives->getInfinitLivesRemainingTimeSec();
    // Starts as false, so infinite lives that already run are announced in the first frame, while
    // their absence isn't.
    if (m_infiniteLives != (infinite > 0)) {
        m_infiniteLives = infinite > 0;
        player.OnInfiniteLivesChange(m_infiniteLives);
    }
    if (infinite > 0) return countdownText(infinite);
    return lives->isFull() ? L::t("FULL") : countdownText(lives->GetLifeRemainingTime());
}

std::optional<std::string> LanternsTime::text() {
    const PlayerState& player = scene().shared<PlayerState>();
    LanternsGenerator* lanterns = player.lanternsGenerator.get();
    if (!lanterns) return std::nullopt;
    if (lanterns->isFull()) return L::t("FULL");
    const int left = lanterns->GetLanternRemainingTime();
    // A lantern that would come after the cavern's time is up shows as "00:00": with 600 seconds
    // left and 900 to wait, 0 is written.
    const bool tooLate = player.cavernTimeLeft && player.cavernTimeLeft() < left;
    return countdownText(tooLate ? 0 : left);
}

void InfiniteLifeActivity::wake() {
    const LivesGenerator* lives = scene().shared<PlayerState>().livesGenerator.get();
    // Decided once, on waking; a later change doesn't switch it. Without a generator the object
    // stays.
    object().setActive(!lives || !lives->isInfiniteLives());
}

void InfiniteLifeComponent::wake() {
    PlayerState& player = scene().shared<PlayerState>();
    player.OnInfiniteLivesChange.connect(this, &InfiniteLifeComponent::show);
    // The event tells only of changes, so the present state has to be shown here.
    show(player.livesGenerator && player.livesGenerator->isInfiniteLives());
}

void InfiniteLifeComponent::show(bool infinite) {
    if (m_lives) m_lives->setActive(!infinite);
    if (m_infiniteLives) m_infiniteLives->setActive(infinite);
}
