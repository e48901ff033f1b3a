#include "level/Components.h"

#include "level/InfiniteBoosterTimer.h"
#include "level/LevelPlace.h"
#include "level/LevelTexts.h"
#include "level/OutOfMovesObjective.h"
#include "level/WinPopupController.h"

void addLevelComponents(ComponentTypes& types) {
    types.add<InfiniteBoosterTimer, LevelObjective, LevelPlace, MovesAmount, OutOfMovesObjective,
        PlayOnTextController, TextLevelIDData, WinPopupController, WinPopupControllerLegendary>();
}
