#include "meta/MetaGame.h"

#include "Engine.h"
#include "content/AssetManager.h"
#include "level/InfiniteBoostersManager.h"

MetaGame::MetaGame(AssetManager& assets, Whiteboard& whiteboard, int startIsland)
    : m_assetManager(assets), m_whiteboard(whiteboard), m_activeIsland(startIsland) {}
MetaGame::~MetaGame() = default;

int MetaGame::LastDiscoveredIsland() const {
    return std::max(m_whiteboard.valueOf(WhiteboardPredefinedId::LAST_DISCOVERED_ISLAND), 1);
}

void MetaGame::CreateRegionsAndCamera() {
    Scene& scene = Game::instance->engine.scene;
    m_root = scene.create("MetaGameRoot");
    scene.create(std::string(REGIONS_HOLDER), m_root.get());
}

void MetaGame::LoadAllMetagameItemsInRegion(SceneObject&) {}

void MetaGame::Init() {
    Game& game = *Game::instance;
    m_infiniteBoostersManager = std::make_unique<InfiniteBoostersManager>(
        m_whiteboard, game.clock, [&game] { game.SaveWhiteboardData(); });
    if (auto levels = balanceFrom<BallanceData>(
            m_assetManager.GetDynamicTextAsset("Assets/Bundles/AmountsByLevel.json")))
        m_levelBallanceData = std::move(levels->levelBallanceData);
    Initialized = true;
}

void MetaGame::SetActive(bool active) {
    m_active = active;
    if (active && m_infiniteBoostersManager) m_infiniteBoostersManager->onSwitchToMetagame();
    if (m_root) m_root->setActive(active);
}

void MetaGame::SetAudioListenerActive(bool) {}
