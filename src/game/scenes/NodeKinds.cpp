#include "scenes/NodeKinds.h"

#include "Feature.h"
#include "scenes/CameraActions.h"
#include "scenes/CharacterActions.h"
#include "scenes/CinemaPlayer.h"
#include "scenes/DialogActions.h"
#include "scenes/NewQuestNotificationAction.h"
#include "scenes/SceneServices.h"
#include "scenes/SimpleActions.h"
#include "scenes/SkinSelectionAction.h"
#include "scenes/TechnicalNodesAction.h"

namespace {

using Scene = SingleStepContentData;
using enum NodeType;

template <auto list, class Action>
constexpr NodeKind kind(NodeType type) {
    return {type, [](const Scene& scene) { return (scene.*list).size(); },
        [](CinemaPlayer& player, const Scene& scene, std::size_t place,
            int id) -> std::unique_ptr<IQuestAction> {
            return std::make_unique<Action>(player, (scene.*list)[place], id);
        }};
}

// Nodes that give or take a thing are played by the quests, which know the player's things.
std::unique_ptr<IQuestAction> inventoryAction(
    CinemaPlayer& player, const Scene& scene, std::size_t place, int id) {
    const auto& make = Heart::of(player.scene())->feature<SceneServices>()->inventory;
    if (make) return make(player, scene.InventoryConfigs[place], id);
    return std::make_unique<TimerAction>(player, 0.f, id);
}

constexpr NodeKind kinds[] = {
    kind<&Scene::CameraConfigs, CameraAction>(CAMERA_IDX),
    kind<&Scene::TimerDelayConfigs, TimerAction>(TIMER_IDX),
    kind<&Scene::AnimationConfigs, AnimationAction>(ANIMATION_IDX),
    kind<&Scene::DialogBubbleConfigs, DialogBubbleAction>(DIALOG_BUBBLE_IDX),
    kind<&Scene::DialogSplitScreenConfigs, DialogSplitScreenAction>(DIALOG_SLIT_SCREEN_IDX),
    kind<&Scene::DialogPopupConfigs, DialogPopupAction>(DIALOG_POPUP_IDX),
    kind<&Scene::SkinSelectionConfigs, SkinSelectionAction>(SKIN_SELECTION),
    kind<&Scene::CharacterAnimationConfig, CharacterAnimationAction>(CHARACTER_ANIMATION),
    kind<&Scene::TechnicalNodesConfigs, TechnicalNodesAction>(TECHNICAL_NODES_IDX),
    kind<&Scene::CharacterDestroyConfigs, CharacterDestroyAction>(CHARACTER_DESTROY_IDX),
    kind<&Scene::StartLevelConfigs, StartLevelAction>(START_LEVEL_IDX),
    {INVENTORY_IDX, [](const Scene& scene) { return scene.InventoryConfigs.size(); }, inventoryAction},
    kind<&Scene::CameraCharacterConfigs, CameraCharacterAction>(CAMERA_CHARACTER_IDX),
    kind<&Scene::PropsAnimationConfig, PropsAnimationAction>(PROPS_ANIMATION_IDX),
    kind<&Scene::NewQuestNotificationConfig, NewQuestNotificationAction>(NEW_QUEST_NOTIFICATION_IDX),
    kind<&Scene::CameraJumpConfigs, CameraJumpAction>(CAMERA_JUMP),
    kind<&Scene::RaisingIslandNodeConfigs, RaisingIslandAction>(RAISING_ISLAND__IDX),
    kind<&Scene::LocalizedBlackScreenTextConfigs, LocalizedBlackScreenTextAction>(
        LOCALIZED_BLACK_SCREEN_TEXT_NODES_IDX),
    kind<&Scene::VisualSoundEffectsConfigs, VisualSoundEffectsNodeAction>(VISUAL_SOUND_EFFECTS_IDX),
};

}  // namespace

std::span<const NodeKind> nodeKinds() { return kinds; }
