#include "level/LevelPlace.h"

#include "Feature.h"
#include "Visit.h"
#include "content/AssetManager.h"
#include "text/Text.h"

void LevelPlace::start() {
    Heart* const game = Heart::of(scene());
    if (!game || shown.empty()) return;
    const int level = game->whiteboard.valueOf(WhiteboardPredefinedId::CURRENT_LEVEL);
    const std::string_view visited = scene().shared<Visit>().place;
    game->assetManager.instantiate(
        fillText(shown, visited.empty() ? Levels::placeOf(level) : visited), &object());
}
