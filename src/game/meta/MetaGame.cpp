#include "meta/MetaGame.h"

#include "Engine.h"
#include "IslandMoments.h"
#include "content/AssetManager.h"
#include "content/Islands.h"
#include "level/IntroLevelPopup.h"
#include "meta/DifficultySwitch.h"
#include "meta/IdleAnimations.h"
#include "meta/IslandNavigation.h"
#include "meta/IslandsMapPopup.h"
#include "meta/LTAnimationsController.h"
#include "meta/MetaCharacterController.h"
#include "meta/MetagameItem.h"
#include "meta/MouseClickSelector.h"
#include "sound/SoundClip.h"
#include "ui/PopupsManager.h"

using enum WhiteboardPredefinedId;

namespace {

using Limits = std::vector<CircleCameraLimit>;

// By island, from the first.
const std::array<Limits, islandCount>& cameraLimits() {
    static const auto aroundTheSecond = std::make_shared<const CircleCameraLimit>(
        CircleCameraLimit{.center = {10, 0, 50}, .radius = 100, .soft = 3});
    static const std::array<Limits, islandCount> limits{
        Limits{{.center = {10, 0, 10}, .radius = 60, .soft = 3}},
        Limits{{.center = {64, 0, 14}, .radius = 68, .soft = 3, .secondLimit = aroundTheSecond},
            {.center = {-75, 0, 45}, .radius = 20, .soft = 2},
            {.center = {266, 0, -18}, .radius = 9, .soft = 1},
            {.center = {170, 0, -25}, .radius = 15, .soft = 2}},
        Limits{{.center = {50, 0, 50}, .radius = 130, .soft = 3}},
        Limits{{.center = {-5, 0, 10}, .radius = 65, .soft = 3}},
        Limits{{.center = {45, 0, 10}, .radius = 80, .soft = 3}},
    };
    return limits;
}

constexpr glm::vec3 firstView{33, 0, -14.9f};  // before the first level is won

}  // namespace

std::unique_ptr<Island> Island::make(Heart& game, int startIsland) {
    return std::make_unique<MetaGame>(game, startIsland);
}

MetaGame* MetaGame::of(Scene& scene) {
    const Heart* game = Heart::of(scene);
    return game ? game->feature<MetaGame>() : nullptr;
}

MetaGame::MetaGame(Heart& game, int startIsland)
    : m_game(game),
      m_assetManager(game.assetManager),
      m_whiteboard(game.whiteboard),
      m_activeIsland(startIsland) {
    IsAreaOpened = [this](int area) { return area <= std::max(m_whiteboard.valueOf(QUEST_AREA), 1); };
    registerButtons();
}
MetaGame::~MetaGame() = default;

int MetaGame::LastDiscoveredIsland() const {
    return m_assetManager.newestReachableIsland(m_whiteboard.valueOf(LAST_DISCOVERED_ISLAND));
}

void MetaGame::CreateRegionsAndCamera() {
    Scene& scene = m_game.engine.scene;
    m_root = scene.create("MetaGameRoot");
    m_navigation = m_root->add<IslandNavigation>();
    scene.create(std::string(REGIONS_HOLDER), m_root.get()).setActive(false);
    m_root->add<MouseClickSelector>();
    if (const SceneObject* camera = scene.find("cameraRoot/MainCamera"))
        m_camerHandler = camera->get<CameraHandler>();
    RestoreCameraLimits();
}

SceneObject& MetaGame::regionsHolder() const { return *m_root->find(REGIONS_HOLDER); }

void MetaGame::LoadAllMetagameItemsInRegion(SceneObject& region) {
    for (MetagameItem* item : region.getAllBelow<MetagameItem>(SceneObject::Which::activeOnly)) {
        m_loadedMetaGameItems[item->MetagameItemID] = item;
        item->prepare();
    }
}

MetagameItem* MetaGame::GetMetagameItem(const std::string& id) const {
    const auto found = m_loadedMetaGameItems.find(id);
    return found == m_loadedMetaGameItems.end() ? nullptr : found->second.get();
}

bool MetaGame::prepareNextPart() {
    const RegionRange regions = REGIONS_BY_ISLANDS[m_activeIsland - 1];
    const int region = regions.first + m_partsReady++;
    if (region > regions.last + 1) return false;
    if (region > regions.last) {  // kept until they are needed
        m_assetManager.LoadCommonAsset(META_GAME_UI);
        for (const char* name : {"Derov", "Otto"}) m_assetManager.LoadCommonAsset(characterTemplate(name));
        m_assetManager.LoadCommonAsset<SoundClip>("sounds/" + std::string(music()));
        return true;
    }
    LoadIslandActive = true;
    createRegion(region);
    LoadIslandActive = false;
    if (region == regions.last) m_navigation->prepare(regionsHolder(), *m_game.engine.worker);
    return true;
}

void MetaGame::createRegion(int region) {
    if (const Asset<Template> found = m_assetManager.LoadIslandDecorationAsset(regionTemplate(region)))
        LoadAllMetagameItemsInRegion(m_game.engine.scene.instantiate(*found, &regionsHolder()));
}

// Each step may rely on those before it.
void MetaGame::InitOnce() {
    if (std::exchange(m_initialized, true)) return;
    regionsHolder().setActive(true);
    CreateUI();
    UpdateNavMesh();
    RestoreCharacters();
    m_idleAnimationCtr = m_root->add<IdleAnimationsCtrl>();
    m_root->add<AutoOpening>();
}

void MetaGame::UpdateNavMesh() {
    if (!LoadIslandActive && m_navigation) m_navigation->rebuild();
}

// Clips of characters come from a pack that is closed while a level is played.
void MetaGame::SetActive(bool active) {
    m_active = active;
    if (m_camerHandler) m_camerHandler->object().parent()->setActive(active);
    if (m_root) m_root->setActive(active);
    for (const auto& [name, character] : m_characters)
        if (character) active ? character->RestartIdleAnimClip() : character->ClearAllAnimClips();
    if (!active) return m_game.islandMoments.hidden();
    ForceShowMetaUI();
    m_game.islandMoments.shown(++m_timesShown);
    if (const auto place = GetMainCameraInitialPosition()) CameraJumpToTarget(*place);
    if (m_difficultySwitch) m_difficultySwitch->updateDifficulty();
}

std::string_view MetaGame::music() const {
    struct Tunes {
        std::string_view before;
        const char* mended;  // this thing, so many steps on
        int steps;
        std::string_view after;
    };
    constexpr Tunes tunes[] = {
        {"island", "Lighthouse", 3, "island-evening"},  // its lamp is lit
        {"island2-fog", "LampMast", 1, "island2-sun"},  // Grandma is found
    };
    const Tunes& here = tunes[m_activeIsland > 1 ? 1 : 0];
    return m_whiteboard.valueOf(MetagameItem::stateKey(here.mended)) >= here.steps ? here.after : here.before;
}

void MetaGame::DisableIdleAnimation() {
    if (m_idleAnimationCtr) m_idleAnimationCtr->setEnabled(false);
}
void MetaGame::EnableIdleAnimation() {
    if (m_idleAnimationCtr) m_idleAnimationCtr->setEnabled(true);
}
void MetaGame::ShowWinLoseAnimation(PlayerQuorbOutcome outcome) {
    if (m_idleAnimationCtr) m_idleAnimationCtr->ActivateWinLoseAnimation(outcome);
}

// Where the story is. None while the player looks at another island: he stays where he was.
std::optional<glm::vec3> MetaGame::GetMainCameraInitialPosition() const {
    if (m_whiteboard.valueOf(CURRENT_LEVEL) == 1) return firstView;
    const auto place = getCharacterPositionFromWhiteboard(CameraCharacter ? CameraCharacter() : "");
    return place ? place : getCharacterPositionFromWhiteboard("Derov");
}

void MetaGame::InitCameraLimits(int island) {
    if (m_camerHandler)
        m_camerHandler->initCameraLimits(cameraLimits()[static_cast<std::size_t>(island - 1)]);
}

void MetaGame::AcceptMoveCameraByPlayer(bool accept) {
    if (m_camerHandler) m_camerHandler->AcceptMoveCameraByPlayer(accept);
}

void MetaGame::glideBack() {
    constexpr float lasts = 1.2f;
    if (const auto place = GetMainCameraInitialPosition()) SetCameraTargetMovement(*place, lasts);
}

void MetaGame::SetCameraTargetMovement(const glm::vec3& target, float duration) {
    if (duration <= 0.05f)
        CameraJumpToTarget(target);
    else if (m_camerHandler)
        m_camerHandler->MoveToTarget(target, duration);
}

void MetaGame::CameraJumpToTarget(const glm::vec3& target) {
    if (m_camerHandler) m_camerHandler->JumpToTarget(target);
}

glm::vec3 MetaGame::GetCameraCurrentTarget() const {
    return m_camerHandler ? m_camerHandler->GetCameraPosition() : glm::vec3(0, 0, 0);
}

std::vector<CircleCameraLimit> MetaGame::GetCameraLimits() const {
    return m_camerHandler ? m_camerHandler->cameraLimits() : Limits{};
}

void MetaGame::ResetCameraOrthographicSize() {
    if (m_camerHandler) m_camerHandler->ResetOrthographicSize();
}
