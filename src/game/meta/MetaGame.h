#pragma once

#include "app/Applicant.h"
#include "app/Game.h"

class AssetManager;

// The island: the screen between levels, and whoever lives on it.
class MetaGame : public Applicant {
public:
    MetaGame(AssetManager& assets, Whiteboard& whiteboard, int startIsland);

    void CreateRegionsAndCamera();
    void LoadAllMetagameItemsInRegion(SceneObject& region);
    void Init();  // once, before the island is first shown
    void SetActive(bool active);
    void SetAudioListenerActive(bool active);
    [[nodiscard]] bool isMetaGameActive() const { return m_active; }
    [[nodiscard]] int ActiveIsland() const { return m_activeIsland; }
    [[nodiscard]] int LastDiscoveredIsland() const;
    [[nodiscard]] bool IsPlayingQuest() const { return false; }
    void DisableIdleAnimation() {}
    void EnableIdleAnimation() {}
    void ShowWinLoseAnimation(PlayerQuorbOutcome) {}

    bool Initialized = false;
    bool LoadIslandActive = false;  // while its regions are being made

private:
    AssetManager& m_assetManager;
    Whiteboard& m_whiteboard;
    int m_activeIsland;
    bool m_active = false;
    Ref<SceneObject> m_root;
};
