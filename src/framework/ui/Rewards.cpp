/*
 * Fills the reward places of a popup from a chest and hides the places whose reward it lacks.
 * Places and rewards are paired by index, so the template's objects must follow the order of the
 * table below.
 */
#include "ui/Rewards.h"

#include "scene/SceneObject.h"
#include "text/Text.h"
#include "ui/Goods.h"
#include "ui/Text.h"

using enum WhiteboardPredefinedId;

namespace {

// What each place is for.
constexpr WhiteboardPredefinedId places[] = {INFINITIVE_LIVES, PREGAME_BOOSTER_TWO_SMALL_BOMBS_COUNT,
    PREGAME_BOOSTER_CHARGED_CHIBI_COUNT, PREGAME_BOOSTER_CHIBI_WITH_ROCKET_COUNT, PICKAXE_COUNT};

}  // namespace

void Rewards::start() {
    // Without a chest the template stays as it is.
    if (!m_chest) return;
    // The shorter list sets the end: with three objects only the first three rewards can show, and
    // objects past the table stay untouched.
    for (std::size_t i = 0; i < std::min(objects.size(), std::size(places)); ++i) {
        SceneObject* const place = objects[i].get();
        if (!place) continue;
        const auto reward = m_chest->rewards.find(places[i]);
        place->setActive(reward != m_chest->rewards.end());
        // Looked up only in a place that is on, which also keeps reward->second from being read at
        // end().
        SceneObject* const picture = place->active() ? place->find(Goods::name(places[i])) : nullptr;
        if (!picture) continue;
        picture->setActive(true);
        if (Text* amount = picture->getBelow<Text>())
            amount->setText(Goods::amountText(places[i], reward->second, Goods::spelledOut));
    }
}

// Switching the object directly would leave the others in m_objects as they were.
void RewardWhitevoardID::SetActive(bool active) {
    object().setActive(active);
    for (const Ref<SceneObject>& each : m_objects)
        if (each) each->setActive(active);
}
