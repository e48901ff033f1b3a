/*
 * Hands goal slots and the moves text to the LevelHud of the scene's board as they start. Each
 * component looks for its parts below its own object, logs an error if one is missing, and
 * otherwise registers.
 */
#include "board_view/HudBindings.h"

#include "base/Log.h"
#include "board_view/BoardDrawer.h"

namespace {

// Null when the scene has no BoardDrawer; the callers then skip the registration without an error.
LevelHud* hudOf(const Component& component) {
    auto* const drawer = component.scene().get<Quorb::BoardDrawer>();
    return drawer ? &drawer->hud() : nullptr;
}

}  // namespace

void GoalData::start() {
    const auto image = [this](std::string_view name) {
        const SceneObject* const found = object().findBelow(name);
        return found ? found->get<Image>() : nullptr;
    };
    Image* const picture = image("ImageConteiner");
    Image* const check = image("ImageV");
    Text* const count = object().getBelow<Text>();
    if (!picture || !check || !count)
        logError("{} lacks a part of a goal: ImageConteiner, ImageV or a text", object().path());
    else if (LevelHud* hud = hudOf(*this))
        hud->addGoalGuiData(*picture, *check, *count);
}

void MoviesValue::start() {
    Text* const text = object().getBelow<Text>();
    if (!text)
        logError("{} has no text for the moves", object().path());
    else if (LevelHud* hud = hudOf(*this))
        hud->setMovesText(*text);
}
