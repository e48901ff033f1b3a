#include "meta/MetaGame.h"

#include "Engine.h"
#include "content/AssetKeys.h"

MetaGame::MetaGame(AssetManager& assets, Whiteboard& whiteboard, int startIsland)
    : m_assetManager(assets), m_whiteboard(whiteboard), m_activeIsland(startIsland) {}

int MetaGame::LastDiscoveredIsland() const {
    return std::max(m_whiteboard.valueOf(WhiteboardPredefinedId::LAST_DISCOVERED_ISLAND), 1);
}

void MetaGame::CreateRegionsAndCamera() {
    Scene& scene = Game::instance->engine.scene;
    m_root = scene.create("MetaGameRoot");
    scene.create(std::string(REGIONS_HOLDER), m_root.get());
}

void MetaGame::LoadAllMetagameItemsInRegion(SceneObject&) {}
void MetaGame::Init() { Initialized = true; }

void MetaGame::SetActive(bool active) {
    m_active = active;
    if (m_root) m_root->setActive(active);
}

void MetaGame::SetAudioListenerActive(bool) {}
