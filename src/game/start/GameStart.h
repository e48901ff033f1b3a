#pragma once

#include "Game.h"
#include "scene/Asset.h"
#include "settings/WebPage.h"

class LoadingProgress;
class SplashPopup;

// Leads from the loading screen to the island: loads everything step by step, then shows the first screen and
// the terms that the player has to agree to.
class GameStart : public Tracked {
public:
    explicit GameStart(Game& game);
    ~GameStart() override;

    LoadingProgress* CreateLoadingScreen();  // null when its pack is damaged
    void PreLoadResources();
    [[nodiscard]] bool hasAgreed() const;  // to what holds for the servers in the settings
    Event<> OnLoadingCompleted;            // raised once

private:
    void runFrom(std::size_t step);
    void LoadResources();
    void openIsland();
    void showDownloadError();
    void StartGame();
    void DestroyLoadingScreen();
    void createSplashPopup();
    void letPlay();
    Routine showConsent();
    void onGDPRClick();
    Routine prepareIsland();
    void enterIsland();

    Game& m_game;
    AssetManager& m_assets;
    Ref<Island> m_island;
    Ref<LoadingProgress> m_loadingProgress;
    std::unique_ptr<SplashPopup> m_splashPopup;
    Ref<SceneObject> m_gdrpAgreementPopup;
    WebPage m_terms;  // which the player may read before he agrees
};
