#include "meta/Components.h"

#include "meta/AnimationEvents.h"
#include "meta/CameraHandler.h"
#include "meta/CharacterProps.h"
#include "meta/ClockController.h"
#include "meta/DifficultySwitch.h"
#include "meta/IslandWidgets.h"
#include "meta/MetaCharacterController.h"
#include "meta/MetagameItem.h"
#include "meta/MimicFadeParams.h"
#include "meta/MouseClickSelector.h"
#include "meta/PaperPuppet.h"
#include "meta/Passengers.h"
#include "meta/PopupHolds.h"
#include "meta/Positioning.h"
#include "meta/RaisingIsland.h"
#include "meta/RopeRaft.h"
#include "meta/SeaRenderer.h"
#include "meta/Shelf.h"
#include "meta/SpeechBubble.h"
#include "meta/StarCubemapRotation.h"
#include "meta/WispAnimation.h"

void addMetaComponents(ComponentTypes& types) {
    types.add<AnimationEventActivator, AnimationEventActivatorGUI, BubbleCharacterController, CameraHandler,
        CameraMovementBlocker, ClockController, DifficultySwitch, MetaCharacterController,
        MetaGameObjectPlaceHolder, MetaGameUIVisibilityController, MetagameDecoration, MetagameItem,
        MapShowActivator, MimicFadeParams, CharacterProps, CharacterShadow_1Point, CharacterShadow_2Point,
        PropFadeInOut, PropShadow, MouseClickAnimator, NavigationAgent, NavigationSource,
        CharacterPositioning, PropPositioning, OpenAreaController, GreenhouseMat, PaperPuppet, Passengers,
        PictureCollider, RaisingIsland, RopeRaft, SeaRenderer, ShelfPlace, SmoothFollow, Stairs,
        StarCubemapRotation, UI_IslandsMap_TitleEnable, WaterRing, WispAnimation, WispAnimation2,
        navmeshvelocitytowalk>();
}
