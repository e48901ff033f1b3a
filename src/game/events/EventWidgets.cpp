#include "events/EventWidgets.h"

#include "events/GameEventsManager.h"
#include "scene/Scene.h"
#include "text/Text.h"
#include "ui/Goods.h"
#include "ui/LocalizationManager.h"

namespace {

constexpr int day = 86400;

// None where a template is shown alone, to be looked at.
GameEvent* eventOf(Scene& scene, EventType type) {
    const Heart* game = Heart::of(scene);
    auto* events = game ? game->feature<GameEventsManager>() : nullptr;
    return events && type != EventType::UNDEFINED ? &events->getGameEvent(type) : nullptr;
}

}  // namespace

void GameEventActivity::start() {
    const GameEvent* event = eventOf(scene(), type);
    if (!event) return;
    show(*event);
    auto& events = *Heart::of(scene())->feature<GameEventsManager>();
    for (Event<GameEvent&>* changed :
        {&events.OnEventStart, &events.OnEventFinish, &events.OnEventComplete, &events.OnValueChanged})
        changed->connect(*this, [this](GameEvent& each) { show(each); });
}

void GameEventActivity::show(const GameEvent& event) const {
    if (event.type == type && GameEventObject)
        GameEventObject->setActive(event.isActive() != DisableOnActive);
}

std::optional<std::string> GameEventTimer::text() {
    const GameEvent* event = eventOf(scene(), type);
    if (!event) return std::nullopt;
    if (!event->isInProcess()) return L::t("RESULTS");
    const int left = std::max(event->secondsToFinish(), 0);
    const bool byDays = event->IsLocalTimeEvent() || type == EventType::LEGENDARY_ARENA;
    return byDays && left >= day ? fillText(L::t("{0} days"), left / day + 1) : timeLeftText(left);
}

void EventProgress::start() {
    if (GameEvent* event = eventOf(scene(), type)) setGameEvent(*event);
}

void SpecialEventUIProgress::setGameEvent(GameEvent& event) {
    type = EventType::UNDEFINED;  // it has been told
    if (event.chests().empty()) return;
    const int most = event.chests().back().requiredValue, value = std::min(event.getCurrentValue(), most);
    const float full = static_cast<float>(most);
    if (progressBar) progressBar->setFillAmount(static_cast<float>(value) / full);
    if (amount) amount->setText(fmt::format("{}/{}", value, most));
    if (!prize) return;
    AssetManager& assets = Heart::of(scene())->assetManager;
    prize->setActive(false);
    for (const Chest& chest : event.chests()) {
        if (chest.rewards.empty()) continue;
        SceneObject& place = scene().instantiate(*prize, prize->parent());
        place.setActive(true);
        const float at = static_cast<float>(chest.requiredValue) / full;
        place.setAnchors({{at, 0.5f}, {at, 0.5f}});
        const auto& [good, given] = *chest.rewards.begin();
        Goods::show(assets, good, given, place, Goods::Look::slot);
    }
}

void WinStreakEventUIProgress::setGameEvent(GameEvent& event) {
    type = EventType::UNDEFINED;
    const int won = event.getGoalValue() + OffsetValue;
    const int shown = std::min(won, static_cast<int>(progressEventObjects.size()));
    for (int i = 0; i < static_cast<int>(progressEventObjects.size()); ++i)
        if (const auto& each = progressEventObjects[static_cast<std::size_t>(i)])
            each->setActive(i + 1 == shown);
    const int inARow = event.getGoalValue();
    if (amount) amount->setText(inARow > 0 ? fillText(L::t("{0} in a row"), inARow) : L::t("Pile them up!"));
}
