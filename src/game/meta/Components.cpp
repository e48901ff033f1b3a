#include "meta/Components.h"

#include "meta/CameraHandler.h"
#include "meta/DifficultySwitch.h"
#include "meta/MetaCharacterController.h"
#include "meta/MetagameItem.h"
#include "meta/CharacterProps.h"
#include "meta/MimicFadeParams.h"
#include "meta/MouseClickSelector.h"
#include "meta/IslandWidgets.h"
#include "meta/PaperPuppet.h"
#include "meta/Passengers.h"
#include "meta/PopupHolds.h"
#include "meta/RaisingIsland.h"
#include "meta/SpeechBubble.h"

void addMetaComponents(ComponentTypes& types) {
    types.add<BubbleCharacterController>("BubbleCharacterController");
    types.add<CameraHandler>("CameraHandler");
    types.add<CameraMovementBlocker>("CameraMovementBlocker");
    types.add<DifficultySwitch>("DifficultySwitch");
    types.add<MetaCharacterController>("MetaCharacterController");
    types.add<MetaGameObjectPlaceHolder>("MetaGameObjectPlaceHolder");
    types.add<MetaGameUIVisibilityController>("MetaGameUIVisibilityController");
    types.add<MetagameDecoration>("MetagameDecoration");
    types.add<MetagameItem>("MetagameItem");
    types.add<MimicFadeParams>("MimicFadeParams");
    types.add<CharacterProps>("CharacterProps");
    types.add<PropFadeInOut>("PropFadeInOut");
    types.add<PropShadow>("PropShadow");
    types.add<MouseClickAnimator>("MouseClickAnimator");
    types.add<NavigationAgent>("NavigationAgent");
    types.add<NavigationSource>("NavigationSource");
    types.add<OpenAreaController>("OpenAreaController");
    types.add<GreenhouseMat>("GreenhouseMat");
    types.add<PaperPuppet>("PaperPuppet");
    types.add<Passengers>("Passengers");
    types.add<PictureCollider>("PictureCollider");
    types.add<RaisingIsland>("RaisingIsland");
    types.add<SmoothFollow>("SmoothFollow");
}
