#include "board_view/Components.h"

#include "board_view/AnimationQueue.h"
#include "board_view/AreaMeshes.h"
#include "board_view/BeeBackgroundController.h"
#include "board_view/BlanketBuilder.h"
#include "board_view/BoardBGBuilder.h"
#include "board_view/BoardDrawer.h"
#include "board_view/ChibiEffector.h"
#include "board_view/ConveyorCell.h"
#include "board_view/CoreGoalBounce.h"
#include "board_view/DynamicTargetTween.h"
#include "board_view/HintAnimationController.h"
#include "board_view/HudBindings.h"
#include "board_view/MovesLeftController.h"
#include "board_view/PictureChoice.h"
#include "board_view/PinmapController.h"
#include "board_view/ProgressRadialBehaviour.h"
#include "board_view/SyncedSnailAudio.h"

void addBoardViewComponents(ComponentTypes& types) {
    types.add<Quorb::BoardDrawer, BoardBGBuilder, ChibiEffector, BlanketBuilder, ProgressRadialBehaviour,
        MovesLeftController, CoreGoalBounce, DynamicTargetTween, PictureChoice, ColorChanger, LeafByLeaf,
        ColorChangerJellyFishTank, AnimationQueue, SyncedSnailAudio, ExpendMesh, SandMesh, FallingSandTile,
        BeeBackgroundController, PinmapController, PinmapMesh, ConveyorCell, GoalData, MoviesValue,
        HintAnimationController>();
}
