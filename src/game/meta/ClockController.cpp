#include "meta/ClockController.h"

#include "meta/MetaGame.h"
#include "meta/MetagameItem.h"
#include "scene/Scene.h"

#include <chrono>

bool ClockController::stands() const {
    const MetaGame* const island = standsUntil.empty() ? nullptr : MetaGame::of(scene());
    const MetagameItem* const thing = island ? island->GetMetagameItem(standsUntil) : nullptr;
    return thing && thing->GetState() == 0;
}

void ClockController::frame() {
    if (!hours || !minutes) return;
    constexpr float hoursToDegrees = 30, minutesToDegrees = 6;
    using namespace std::chrono;
    const milliseconds now =
        stands() ? std::chrono::hours(9) : milliseconds(scene().clock().localMilliseconds());
    const hh_mm_ss time(now - floor<days>(now));
    hours->setLocalAngles({0, 0, -hoursToDegrees * static_cast<float>(time.hours().count())});
    minutes->setLocalAngles({0, 0, -minutesToDegrees * static_cast<float>(time.minutes().count())});
}
