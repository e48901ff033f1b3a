#include "level/LevelPlace.h"

#include "Feature.h"
#include "content/AssetManager.h"
#include "text/Text.h"

void LevelPlace::start() {
    Heart* const game = Heart::of(scene());
    if (!game || shown.empty()) return;
    const int level = game->whiteboard.valueOf(WhiteboardPredefinedId::CURRENT_LEVEL);
    game->assetManager.instantiate(fillText(shown, Levels::placeOf(level)), &object());
}
