#include "Engine.h"
#include "content/AssetManager.h"
#include "content/Islands.h"
#include "meta/IslandsMapPopup.h"
#include "meta/MetaGame.h"
#include "meta/NextIslandLoader.h"

// Travel from one island to another, and between the areas of one island. Only one island is there at a time.

void MetaGame::UnloadCurrentIsland() {
    Scene& scene = m_game.engine.scene;
    if (SceneObject* regions = scene.find(REGIONS_HOLDER))
        while (!regions->children().empty()) regions->children().back()->destroyNow();
    m_people.unload();
    m_loadedMetaGameItems.clear();
}

void MetaGame::LoadSpecificIsland(int island, std::function<void()> onLoadingCompleted) {
    m_activeIsland = island;
    RestoreCameraLimits();
    jumpTo(GetMainCameraInitialPosition().value_or(glm::vec3(0, 0, 0)));
    reloadIsland(island, m_assetManager.OpenPopup(LOADING_MAP_POPUP), std::move(onLoadingCompleted));
}

void MetaGame::reloadIsland(int island, SceneObject* loadingPopup, std::function<void()> onLoadingCompleted) {
    m_game.engine.scene.create("reloadIsland")
        .add<NextIslandLoader>()
        .InitLoader(*this, island, loadingPopup, std::move(onLoadingCompleted));
}

void MetaGame::ShowMapPopup(int activeIsland) {
    if (!m_map_popup) m_map_popup = std::make_unique<IslandsMapPopup>(*this);
    m_map_popup->Show(activeIsland, m_camera ? m_camera->GetCameraPosition() : glm::vec3(0, 0, 0));
}

void MetaGame::HandleMapPopupResult_SameIsland(const glm::vec3& new_camera_position) {
    jumpTo(new_camera_position);
}

void MetaGame::HandleMapPopupResult_NewIsland(int islandIndex, const glm::vec3& new_camera_position) {
    m_activeIsland = islandIndex;
    RestoreCameraLimits();  // those of the old island would hold the camera back
    jumpTo(new_camera_position);
}
