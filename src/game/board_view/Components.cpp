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
    types.add<Quorb::BoardDrawer>("BoardDrawer");
    types.add<BoardBGBuilder>("BoardBGBuilder");
    types.add<ChibiEffector>("ChibiEffector");
    types.add<BlanketBuilder>("BlanketBuilder");
    types.add<ProgressRadialBehaviour>("ProgressRadialBehaviour");
    types.add<MovesLeftController>("MovesLeftController");
    types.add<CoreGoalBounce>("CoreGoalBounce");
    types.add<DynamicTargetTween>("DynamicTargetTween");
    types.add<PictureChoice>("PictureChoice");
    types.add<ColorChanger>("ColorChanger");
    types.add<LeafByLeaf>("LeafByLeaf");
    types.add<ColorChangerJellyFishTank>("ColorChangerJellyFishTank");
    types.add<AnimationQueue>("AnimationQueue");
    types.add<SyncedSnailAudio>("SyncedSnailAudio");
    types.add<ExpendMesh>("ExpendMesh");
    types.add<SandMesh>("SandMesh");
    types.add<FallingSandTile>("FallingSandTile");
    types.add<BeeBackgroundController>("BeeBackgroundController");
    types.add<PinmapController>("PinmapController");
    types.add<PinmapMesh>("PinmapMesh");
    types.add<ConveyorCell>("ConveyorCell");
    types.add<GoalData>("GoalData");
    types.add<MoviesValue>("MoviesValue");
    types.add<HintAnimationController>("HintAnimationController");
}
