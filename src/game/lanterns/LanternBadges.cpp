#include "lanterns/LanternBadges.h"

#include "lanterns/Lanterns.h"
#include "ui/Text.h"

namespace {

constexpr int most = static_cast<int>(GiftInbox::most);

int waitingIn(Scene& scene) {
    const Heart* const game = Heart::of(scene);
    const auto* lanterns = game ? game->feature<Lanterns>() : nullptr;
    return lanterns ? lanterns->waiting() : 0;
}

}  // namespace

void ExtraLanternsRequest::frame() {
    if (!badge) return;
    const int waiting = std::min(waitingIn(scene()), most);
    badge->setActive(waiting > 0);
    if (auto* text = badge->getBelow<Text>()) text->setText(std::to_string(waiting));
}

void ExtraLanternsFullness::frame() {
    if (FullnessObj) FullnessObj->setActive(waitingIn(scene()) >= most);
}
