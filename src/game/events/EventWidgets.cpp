#include "events/EventWidgets.h"

#include "events/GameEventsManager.h"
#include "platform/AudioManager.h"
#include "scene/Scene.h"
#include "text/Text.h"
#include "widgets/Goods.h"
#include "widgets/LocalizationManager.h"
#include "widgets/Parts.h"

namespace {

GameEventsManager* eventsOf(Scene& scene) {
    const Heart* game = Heart::of(scene);
    return game ? game->feature<GameEventsManager>() : nullptr;
}

const GameEvent* eventOf(Scene& scene, EventType type) {
    const GameEventsManager* events = eventsOf(scene);
    return events && type != EventType::UNDEFINED ? &events->getGameEvent(type) : nullptr;
}

std::string daysText(int count) {
    const std::string days = count == 1 ? "{0} day" : "{0} days";
    const std::string russian = LocalizationManager::instance->ParseTimeUnitsString(count, days);
    return fillText(russian == days ? L::t(days) : "{0} " + russian, count);
}

}  // namespace

// ---- Times --------------------------------------------------------------------------------------

std::optional<std::string> GameEventTime::text() {
    const GameEvent* event = eventOf(scene(), type);
    return event ? std::optional(textOf(*event)) : std::nullopt;
}

std::string GameEventTimer::textOf(const GameEvent& event) {
    if (!event.isInProcess()) return L::t("RESULTS");
    return timeLeftText(std::max(event.secondsToFinish(), 0));
}

std::string EventsTimeLeftUIProgress::textOf(const GameEvent& event) {
    return timeLeftText(std::max(event.secondsToFinish(), 0));
}

std::string GameEventDuration::textOf(const GameEvent& event) {
    constexpr int day = 86400;
    const int length = event.getDuration();
    if (GameEventObject) GameEventObject->setActive(length > 0);
    const bool byDays =
        event.IsLocalTimeEvent() || event.type == EventType::LEGENDARY_ARENA || length % day == 0;
    return byDays && length >= day ? daysText((length + day - 1) / day) : timeLeftText(length);
}

// Listens for the event's beginning instead of checking in each frame: the component may be hidden with
// `GameEventObject`, and then gets no frames.
void GameEventStartTimer::start() {
    GameEventTime::start();
    if (GameEventsManager* events = eventsOf(scene()))
        events->OnEventStart.connect(*this, [this](const GameEvent& event) {
            if (event.type == type && std::exchange(m_waits, false) && OnEventStarted)
                OnEventStarted->click();
        });
}

std::string GameEventStartTimer::textOf(const GameEvent& event) {
    const int wait = event.isActive() ? 0 : event.secondsToStart();
    m_waits |= wait > 0;
    if (GameEventObject) GameEventObject->setActive(wait > 0);
    return wait > 0 ? timeLeftText(wait) : "";
}

// ---- What changes with an event -----------------------------------------------------------------

void GameEventFollower::start() {
    const GameEvent* event = eventOf(scene(), type);
    if (!event) return;
    show(*event);
    GameEventsManager& events = *eventsOf(scene());
    for (Event<GameEvent&>* changed :
        {&events.OnEventStart, &events.OnEventFinish, &events.OnEventComplete, &events.OnValueChanged})
        changed->connect(*this, [this, event](const GameEvent& each) {
            if (&each == event) show(each);
        });
}

void GameEventActivity::show(const GameEvent& event) {
    if (GameEventObject) GameEventObject->setActive(event.isActive() != DisableOnActive);
}

void SpecialGmaeEventIcom::show(const GameEvent& event) {
    const int open = event.isActive() ? event.getCompleteChestsAmount() : -1;
    int number = 0;
    for (const Ref<SceneObject>& each : progressChestObjects) {
        if (each) each->setActive(number == open);
        ++number;
    }
}

void HolidaySkin::show(const GameEvent& event) {
    const bool lasts = event.isActive() && event.getCurrentEventName() == EventName;
    if (auto* group = object().get<CanvasGroup>())
        group->alpha = lasts ? 1.f : 0.f;
    else
        for (const auto& look : object().children()) look->setActive(lasts);
}

// ---- How far the player is ----------------------------------------------------------------------

void EventProgress::start() {
    if (const GameEvent* event = eventOf(scene(), type)) setGameEvent(*event);
}

void SpecialEventUIProgress::setGameEvent(const GameEvent& event) {
    type = EventType::UNDEFINED;  // start() needn't look for an event any more
    const int value = std::min(event.getCurrentValue(), event.highestGoal());
    fill(value, event.highestGoal());
    if (amount) amount->setText(fmt::format("{}/{}", value, event.highestGoal()));
    if (!prize) return;
    AssetManager& assets = Heart::of(scene())->assetManager;
    prize->setActive(false);
    for (const Chest& chest : event.chests()) {
        if (chest.rewards.empty()) continue;
        SceneObject& place = scene().instantiate(*prize, prize->parent());
        place.setActive(true);
        const float at = static_cast<float>(chest.requiredValue) / static_cast<float>(event.highestGoal());
        place.setAnchors({{at, 0.5f}, {at, 0.5f}});
        const auto& [good, given] = *chest.rewards.begin();
        Goods::show(assets, good, given, place.need("Good"), Goods::Look::slot);
        showPart(place, "Taken", value >= chest.requiredValue);
    }
}

void SpecialEventUIProgress::fill(int value, int highest) {
    if (!progressBar) return;
    progressBar->MaxValue = highest;
    if (!progressDelay) return progressBar->stand(value);
    scene().tweens().call(
        *progressDelay,
        [this, value] {
            progressBar->StartAnimation(value);
            Heart::of(scene())->feature<AudioManager>()->getSoundsProvider().RequestPlaySound(
                SOUND_EVENTS_PROGRESS_QUEST);
        },
        this);
    if (!progressSpark || highest == 0) return;
    const float at = static_cast<float>(value) / static_cast<float>(highest);
    progressSpark->setAnchors({{at, 0.5f}, {at, 0.5f}});
    progressBar->OnProgressAnimFinished.connect(*this, [this] { progressSpark->setActive(true); });
}

void WinStreakEventUIProgress::setGameEvent(const GameEvent& event) {
    type = EventType::UNDEFINED;
    const int won = event.getGoalValue();
    const int shown = std::min(won + OffsetValue, static_cast<int>(progressEventObjects.size()));
    int number = 0;
    for (const Ref<SceneObject>& each : progressEventObjects) {
        ++number;
        if (each) each->setActive(number == shown);
    }
    if (amount) amount->setText(won > 0 ? fillText(L::t("{0} in a row"), won) : L::t("Pile them up!"));
}
