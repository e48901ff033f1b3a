#include "level/LevelPlace.h"

#include "Engine.h"
#include "Feature.h"
#include "Visit.h"
#include "content/AssetManager.h"
#include "player/ids/LeagueIds.h"
#include "text/Text.h"

int LevelPlace::nextLevel(const Heart& game) {
    using enum WhiteboardPredefinedId;
    return game.whiteboard.valueOf(CURRENT_LEVEL) +
           (game.levels.NoMoreLevels() ? game.whiteboard.valueOf(LEGENDARY_ARENA_CURRENT_LEVEL_INDEX) : 0);
}

std::string_view LevelPlace::nameOf(const Heart& game, int level) {
    const std::string_view visited = game.engine.scene.shared<Visit>().place;
    return visited.empty() ? Levels::placeOf(level) : visited;
}

void LevelPlace::start() {
    Heart* const game = Heart::of(scene());
    if (!game || shown.empty()) return;
    game->assetManager.instantiate(fillText(shown, nameOf(*game, nextLevel(*game))), &object());
}
