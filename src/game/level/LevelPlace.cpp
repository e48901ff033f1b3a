#include "level/LevelPlace.h"

#include "Feature.h"
#include "Visit.h"
#include "content/AssetManager.h"
#include "player/ids/LeagueIds.h"
#include "text/Text.h"

void LevelPlace::start() {
    Heart* const game = Heart::of(scene());
    if (!game || shown.empty()) return;
    using enum WhiteboardPredefinedId;
    // Where the levels end, the arena's go on.
    const int level =
        game->whiteboard.valueOf(CURRENT_LEVEL) +
        (game->levels.NoMoreLevels() ? game->whiteboard.valueOf(LEGENDARY_ARENA_CURRENT_LEVEL_INDEX) : 0);
    const std::string_view visited = scene().shared<Visit>().place;
    game->assetManager.instantiate(
        fillText(shown, visited.empty() ? Levels::placeOf(level) : visited), &object());
}
