#include "club_events/FlowerWidgets.h"

#include "club_events/FlowersGenerator.h"
#include "player/ids/ClubIds.h"
#include "scene/Scene.h"
#include "text/Text.h"
#include "widgets/LocalizationManager.h"
#include "widgets/Parts.h"

void Flowers::start() {
    Heart* game = Heart::of(scene());
    if (!game) return;
    game->whiteboard.GetData(FLOWERS)->OnValueChange.connect(*this, [this](auto&&...) { show(); });
    show();
}

void Flowers::show() {
    constexpr int most = FlowersGenerator::MAX_FLOWERS;
    const int left = Heart::of(scene())->whiteboard.valueOf(FLOWERS);
    for (int place = 0; place < most; ++place) {
        const int next = most - left;
        showPart(object(), fmt::format("flower0{}", place), place > next);
        showPart(object(), fmt::format("flowerAlert0{}", place), place == next);
        showPart(object(), fmt::format("Deadflower0{}", place), place < next);
    }
    showPart(object(), "NoFlower", left < 1);
}

std::optional<std::string> FlowerEventNextFlowers::text() {
    const Heart* game = Heart::of(scene());
    const auto* flowers = game ? game->feature<FlowersGenerator>() : nullptr;
    if (!flowers) return std::nullopt;
    const std::optional<int> wait = flowers->secondsToNextReset();
    return wait ? fmt::format("{} {}", L::t("New flowers in:"), timeLeftText(*wait)) : "";
}
