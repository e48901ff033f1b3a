#pragma once

#include "app/Applicant.h"
#include "app/Game.h"
#include "content/BalanceData.h"

class AssetManager;
class InfiniteBoostersManager;

// The island: the screen between levels, and whoever lives on it.
class MetaGame : public Applicant {
public:
    MetaGame(AssetManager& assets, Whiteboard& whiteboard, int startIsland);
    ~MetaGame() override;

    void CreateRegionsAndCamera();
    void LoadAllMetagameItemsInRegion(SceneObject& region);
    void Init();  // once, before the island is first shown
    void SetActive(bool active);
    void SetAudioListenerActive(bool active);
    [[nodiscard]] bool isMetaGameActive() const { return m_active; }
    [[nodiscard]] int ActiveIsland() const { return m_activeIsland; }
    [[nodiscard]] int LastDiscoveredIsland() const;
    [[nodiscard]] bool IsPlayingQuest() const { return false; }
    [[nodiscard]] InfiniteBoostersManager* getInfiniteBoostersManager() const {
        return m_infiniteBoostersManager.get();
    }
    // From which level on boosters and buttons are to be had, and how many boosters the player then gets.
    [[nodiscard]] const FileMap<std::string, BallanceData::AmountByLevel>& GetLevelBallanceData() const {
        return m_levelBallanceData;
    }
    void DisableIdleAnimation() {}
    void EnableIdleAnimation() {}
    void ShowWinLoseAnimation(PlayerQuorbOutcome) {}

    bool Initialized = false;
    bool LoadIslandActive = false;  // while its regions are being made

private:
    AssetManager& m_assetManager;
    Whiteboard& m_whiteboard;
    std::unique_ptr<InfiniteBoostersManager> m_infiniteBoostersManager;
    FileMap<std::string, BallanceData::AmountByLevel> m_levelBallanceData;
    int m_activeIsland;
    bool m_active = false;
    Ref<SceneObject> m_root;
};
