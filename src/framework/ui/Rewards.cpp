#include "ui/Rewards.h"

#include "scene/SceneObject.h"
#include "text/Text.h"
#include "ui/LocalizationManager.h"
#include "ui/Text.h"

using enum WhiteboardPredefinedId;

namespace {

constexpr struct {
    WhiteboardPredefinedId reward;
    std::string_view shown, text;  // below its place
} places[] = {
    {INFINITIVE_LIVES, "HartWin", "HartWin/HartText"},
    {PREGAME_BOOSTER_TWO_SMALL_BOMBS_COUNT, "2BombsWin", "2BombsWin/BombsText"},
    {PREGAME_BOOSTER_CHARGED_CHIBI_COUNT, "ChibyWin", "ChibyWin/ChibyText"},
    {PREGAME_BOOSTER_CHIBI_WITH_ROCKET_COUNT, "ChibyMegaRocketWin", "ChibyMegaRocketWin/ChibyMegaRocketText"},
    {PICKAXE_COUNT, "ShovalWin", "ShovalWin/ShovalText"},
};

std::string durationText(int minutes) {
    if (minutes < 60) return fillText(L::t("{0} min"), minutes);
    return fillText(L::t(minutes == 60 ? "{0} hour" : "{0} hours"), minutes / 60);
}

}  // namespace

void Rewards::start() {
    if (!m_chest) return;
    for (std::size_t i = 0; i < std::min(objects.size(), std::size(places)); ++i) {
        SceneObject* const place = objects[i].get();
        if (!place) continue;
        const auto& [id, shown, text] = places[i];
        const auto reward = m_chest->rewards.find(id);
        if (reward == m_chest->rewards.end()) {
            place->setActive(false);
            continue;
        }
        if (SceneObject* picture = place->find(shown)) picture->setActive(true);
        if (Text* amount = place->find<Text>(text))
            amount->setText(
                id == INFINITIVE_LIVES ? durationText(reward->second) : fillText("x{0}", reward->second));
    }
}

void RewardWhitevoardID::SetActive(bool active) {
    object().setActive(active);
    for (const Ref<SceneObject>& each : m_objects)
        if (each) each->setActive(active);
}
