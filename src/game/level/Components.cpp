#include "level/Components.h"

#include "level/InfiniteBoosterTimer.h"
#include "level/LevelPlace.h"
#include "level/LevelTexts.h"
#include "level/OutOfMovesObjective.h"
#include "level/WinPopupController.h"

void addLevelComponents(ComponentTypes& types) {
    types.add<InfiniteBoosterTimer>("InfiniteBoosterTimer");
    types.add<LevelObjective>("LevelObjective");
    types.add<LevelPlace>("LevelPlace");
    types.add<MovesAmount>("MovesAmount");
    types.add<OutOfMovesObjective>("OutOfMovesObjective");
    types.add<PlayOnTextController>("PlayOnTextController");
    types.add<TextLevelIDData>("TextLevelIDData");
    types.add<WinPopupController>("WinPopupController");
    types.add<WinPopupControllerLegendary>("WinPopupControllerLegendary");
}
