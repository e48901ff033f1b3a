#include "level/LevelPlace.h"

#include "Feature.h"
#include "content/AssetManager.h"

using enum WhiteboardPredefinedId;

void LevelPlace::start() {
    Heart* const game = Heart::of(scene());
    if (!game || places.empty() || levels < 1) return;
    const int chapter = std::max(game->whiteboard.valueOf(CURRENT_LEVEL) - 1, 0) / levels;
    game->assetManager.instantiate(places[static_cast<std::size_t>(chapter) % places.size()], &object());
}
