#include "meta/ClockController.h"

#include "scene/Scene.h"

#include <chrono>

void ClockController::frame() {
    if (!hours || !minutes) return;
    constexpr float hoursToDegrees = 30, minutesToDegrees = 6;
    using namespace std::chrono;
    const milliseconds now(scene().clock().localMilliseconds());
    const hh_mm_ss time(now - floor<days>(now));
    hours->setLocalAngles({0, 0, -hoursToDegrees * static_cast<float>(time.hours().count())});
    minutes->setLocalAngles({0, 0, -minutesToDegrees * static_cast<float>(time.minutes().count())});
}
