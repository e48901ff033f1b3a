#include "scenes/SimpleActions.h"

#include "Feature.h"
#include "IslandMoments.h"
#include "base/Log.h"
#include "content/CanvasSetup.h"
#include "meta/MetaCharacterController.h"
#include "meta/MetaGame.h"
#include "meta/MetagameItem.h"
#include "scene/Scene.h"
#include "scenes/CinemaPlayer.h"
#include "ui/Canvas.h"
#include "widgets/SmallComponents.h"

using enum WhiteboardPredefinedId;

namespace {

constexpr Seconds longestTextPop = 4;

struct TextPop {
    std::string_view type, asset;
};
constexpr TextPop textPops[] = {
    {"CRASH!", "Assets/Bundles/popup/TextPops01"},
    {"BANG!", "Assets/Bundles/popup/TextPops02"},
    {"DING DONG!", "Assets/Bundles/popup/TextPops03"},
};

}  // namespace

// ---- Levels -------------------------------------------------------------------------------------

void StartLevelAction::doWork() {
    m_begun = true;
    // The player has already won this level.
    if (game().whiteboard.valueOf(CURRENT_LEVEL) > LevelIdx) return complete();
    game().islandMoments.shown.at(Rank::last).connect(this, &StartLevelAction::handleOnEnterMetagame);
    play();
}

void StartLevelAction::doSkip() {
    if (!m_begun) doWork();
}

void StartLevelAction::play() {
    game().whiteboard.GetData(CURRENT_LEVEL)->SetValue(LevelIdx);
    if (!game().SwitchToLevel({}, {}, LevelReason::Quest, nullptr, CoreGameType::Regular)) complete();
}

void StartLevelAction::handleOnEnterMetagame() {
    if (game().whiteboard.valueOf(CURRENT_LEVEL) > LevelIdx)
        complete();
    else
        m_player.AddDelayedFunc(
            m_id, [this] { play(); }, 0.1, true);  // the way back from the level isn't over yet
}

// ---- Things on the island -----------------------------------------------------------------------

MetagameItem* AnimationAction::initActionData() {
    if (!std::exchange(m_initialised, true))
        game()
            .whiteboard.GetData(MetagameItem::stateKey(Cfg.MetagameItemId))
            ->SetValueWithForceNotify(Cfg.State);
    return island().GetMetagameItem(Cfg.MetagameItemId);
}

// Behind a dark screen a thing appears without its entrance animation, whose sounds would be heard.
// Such a screen may begin together with this action. The thing then waits until nobody sees it.
void AnimationAction::begin() {
    const bool isUnseen = m_player.isDark();
    if (m_initialised || (m_player.getsDark() && !isUnseen)) return;
    MetagameItem* item = initActionData();
    const Seconds time = item && !isUnseen ? item->PlayEntranceAnimation() : 0;
    game().progressMade("EntranceAnimationStart", Cfg.MetagameItemId);
    const auto end = [this] {
        game().progressMade("EntranceAnimationEnd", Cfg.MetagameItemId);
        complete();
    };
    m_player.AddDelayedFunc(m_id, end, time);
}

void AnimationAction::doSkip() {
    initActionData();
    complete();
}

MetagameItem* PropsAnimationAction::initActionData() {
    game().whiteboard.SetKeyValue(MetagameItem::stateKey(Cfg.MetagameItemId), Cfg.State);
    MetagameItem* item = island().GetMetagameItem(Cfg.MetagameItemId);
    if (!item) return nullptr;
    item->object().setPosition(Cfg.Position);
    item->object().setAngles({0, Cfg.Rotation, 0});
    return item;
}
void PropsAnimationAction::doWork() {
    MetagameItem* item = initActionData();
    completeAfter(item ? item->PlayEntranceAnimation() : 0);
}
void PropsAnimationAction::doSkip() {
    initActionData();
    complete();
}

void RaisingIslandAction::doWork() {
    game().whiteboard.GetData("RisingIsland_" + Cfg.Name)->add(1);
    complete();
}

// ---- Words over the whole screen ----------------------------------------------------------------

// Moves a loud word to the side where it would hide faces: as little as it can, and to where it hides fewest.
static void keepOffFaces(SceneObject& screen) {
    constexpr float ways[] = {0, -150, 150, -300, 300, -420, 420};
    constexpr glm::vec3 head{0, 1.3f, 0};  // above his feet
    constexpr glm::vec2 face{50, 60};      // half of one, seen closely
    constexpr float rays = 0.85f;          // the part of the word's star that hides what is behind it
    Scene& scene = *screen.scene();
    const SceneObject* viewer = scene.find(MAIN_CAMERA_NAME);
    const Camera* camera = viewer ? viewer->get<Camera>() : nullptr;
    const Canvas* canvas = screen.getBelow<Canvas>();
    SceneObject* word = screen.find("Pop");
    if (!camera || !canvas || !word) return;
    const glm::vec2 at = word->anchoredPosition(), middle = at + glm::vec2(0, canvas->object().size().y / 2);
    std::vector<glm::vec2> faces;
    for (const auto* person : scene.getAll<MetaCharacterController>())
        faces.push_back(
            canvas->screenToLocal(glm::vec2(camera->worldToScreen(person->object().position() + head))) -
            middle);
    const auto hidden = [&](float way) {
        return std::ranges::count_if(faces, [&](const glm::vec2& place) {
            return glm::length((place - glm::vec2(way, 0)) / (word->size() / 2.f * rays + face)) < 1;
        });
    };
    word->setAnchoredPosition(at + glm::vec2(*std::ranges::min_element(ways, {}, hidden), 0));
}

void VisualSoundEffectsNodeAction::doWork() {
    const auto pop = std::ranges::find(textPops, Cfg.Name, &TextPop::type);
    if (pop == std::end(textPops)) logError("There is no text pop '{}'", Cfg.Name);
    SceneObject* shown = pop == std::end(textPops) ? nullptr : openUI(pop->asset);
    auto* end = shown ? shown->getBelow<Destroyable>() : nullptr;
    if (!end) return complete();
    keepOffFaces(*shown);
    end->OnDestroyCallback = done();
    completeAfter(longestTextPop);
}
