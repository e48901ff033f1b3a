#pragma once

#include "scene/SceneObject.h"

class AssetManager;

// While a pickaxe is armed, everything but the board and the boosters lies in the dark.
class PickaxeDarkScreenController {
public:
    PickaxeDarkScreenController(SceneObject& mainUI, SceneObject& levelUI, AssetManager& assets)
        : m_mainUITrnasform(mainUI), LevelUI(levelUI), m_assetManager(assets) {}
    void Activate();
    void Deactivate();
    void HideUIElementBehindTheDarkScreen(SceneObject& element) const;

private:
    void moveLevelUI(int orders) const;
    void tintSettings(float brightness) const;

    Ref<SceneObject> m_mainUITrnasform, LevelUI, m_pickaxeDarkScreen;
    AssetManager& m_assetManager;
};
