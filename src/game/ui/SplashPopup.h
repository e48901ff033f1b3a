#pragma once

#include "base/Event.h"
#include "scene/SceneObject.h"

class AssetManager;

// The first screen after loading: play, or first sign in so that progress is kept elsewhere too.
class SplashPopup : public Tracked {
public:
    explicit SplashPopup(AssetManager& assets) : m_assetManager(assets) {}
    void Show();         // still without its buttons
    void ShowButtons();  // once the player has agreed to what there is to agree to
    void Hide();
    [[nodiscard]] SceneObject* GetUI() const { return m_ui.get(); }

    Event<> OnClose;  // the player wants to play

private:
    void handleButtonClicked(const std::string& name);
    AssetManager& m_assetManager;
    Ref<SceneObject> m_ui, m_buttonPlay, m_saveProgress;
};
