#include "meta/NextIslandLoader.h"

#include "Engine.h"
#include "IslandMoments.h"
#include "content/AssetManager.h"
#include "content/Islands.h"
#include "content/StuckDownload.h"
#include "meta/MetaGame.h"
#include "ui/Image.h"
#include "ui/Text.h"
#include "widgets/LocalizationManager.h"

namespace {
constexpr float barBeginsAt = 0.05f;  // the filled part of the bar when the heavy work begins
}

LoadingProgressView::LoadingProgressView(const SceneObject& popup) {
    if (const SceneObject* bar = popup.findBelow("ProgressBar")) m_progress_image = bar->get<Image>();
    if (const SceneObject* text = popup.findBelow("TextPrecent")) m_progress_text = text->get<Text>();
}

void LoadingProgressView::show(float part) const {
    if (m_progress_image) m_progress_image->setFillAmount(part);
    if (m_progress_text) m_progress_text->setText(fmt::format("{}%", static_cast<int>(part * 100)));
}

// ---- Loading ------------------------------------------------------------------------------------

struct NextIslandLoader::Step {
    float progress;
    void (NextIslandLoader::*work)();
};
const NextIslandLoader::Step NextIslandLoader::steps[] = {
    {0.01f, &NextIslandLoader::unloadRegions},
    {0.12f, &NextIslandLoader::unloadBundles},
    {0.08f, &NextIslandLoader::loadBundles},
    {0.03f, &NextIslandLoader::createRegion},
    {0, &NextIslandLoader::waitForPictures},
    {0.02f, &NextIslandLoader::updateNavigation},
    {0.02f, &NextIslandLoader::restoreCharacters},
    {0.02f, &NextIslandLoader::showDisplay},
    {0, &NextIslandLoader::complete},
};

void NextIslandLoader::InitLoader(
    MetaGame& metaGame, int island_number, SceneObject* loadingPopup, std::function<void()> onComplete) {
    m_metaGame = metaGame;
    m_island = island_number;
    m_loadingPopup = loadingPopup;
    m_onComplete = std::move(onComplete);
}

void NextIslandLoader::start() {
    m_metaGame->display().setActiveUI(false);
    if (m_loadingPopup) m_view = LoadingProgressView(*m_loadingPopup);
}

void NextIslandLoader::frame() {
    if (!m_metaGame || m_loading_step >= std::size(steps)) return;
    m_async_progress_time = std::min(m_async_progress_time, 1.f);
    m_view.show(m_async_progress_time);
    if (m_loading_step == 0 && m_async_progress_time < barBeginsAt) {
        m_async_progress_time += 0.01f;
        return;
    }
    const Step& step = steps[m_loading_step];
    ++m_loading_step;
    m_async_progress_time += step.progress;
    (this->*step.work)();
}

void NextIslandLoader::unloadRegions() { m_metaGame->UnloadCurrentIsland(); }
void NextIslandLoader::unloadBundles() { m_metaGame->assetManager().UnloadIslandBundles(); }
void NextIslandLoader::loadBundles() { m_metaGame->assetManager().LoadIslandBundlesFiles(m_island); }

void NextIslandLoader::waitForPictures() {
    if (m_metaGame->assetManager().awaitsPictures()) --m_loading_step;
}

void NextIslandLoader::createRegion() {
    const RegionRange regions = REGIONS_BY_ISLANDS[m_island - 1];
    const int region = regions.first + m_create_item_index++;
    m_metaGame->LoadIslandActive = true;
    m_metaGame->createRegion(region);
    if (region < regions.last) --m_loading_step;  // the next one in the next frame
}

void NextIslandLoader::updateNavigation() {
    m_metaGame->LoadIslandActive = false;
    m_metaGame->UpdateNavMesh();
}

void NextIslandLoader::restoreCharacters() {
    m_metaGame->RestoreCameraLimits();
    m_metaGame->people().RestoreCharacters();
}

void NextIslandLoader::showDisplay() {
    if (!m_metaGame->IsPlayingQuest()) m_metaGame->ForceShowMetaUI();
}

// Closes the loading popup and calls `m_onComplete` in the same frame, so that no other popup can open
// in between.
void NextIslandLoader::complete() {
    if (m_loadingPopup) m_metaGame->assetManager().ClosePopup(m_loadingPopup->name(), *m_loadingPopup);
    object().destroyAfter(0.05);
    Heart::of(scene())->islandMoments.anotherShown();
    if (m_onComplete) std::exchange(m_onComplete, {})();
}

// ---- Fetching -----------------------------------------------------------------------------------

void NextIslandDownloader::Init(
    int island_number, std::function<void()> onSuccess, std::function<void()> onFailed) {
    m_islandNumber = island_number;
    m_onSucess = std::move(onSuccess);
    m_onFailed = std::move(onFailed);
    m_view = LoadingProgressView(object());
    if (const SceneObject* text = object().findBelow("Text"))
        if (auto* words = text->get<Text>()) words->setText(L::t("Downloading additional content..."));
    Heart::of(scene())->ConnectionChecker_.RunIfConnectedToTheInternet(
        answer(), CONNECTION_LOST_POPUP_BUNDLES, true);
}

std::function<void(bool)> NextIslandDownloader::answer() {
    return [self = Ref(this)](bool connected) {
        if (self) self->handleConnection(connected);
    };
}

void NextIslandDownloader::handleConnection(bool connected) {
    Heart& game = *Heart::of(scene());
    AssetManager& assets = game.assetManager;
    if (!connected) {
        const auto failed = std::exchange(m_onFailed, {});
        assets.ClosePopup(object().name(), object());
        if (failed) failed();
        return;
    }
    const std::vector<std::string> missing = assets.getMissingBundlesForIsland(m_islandNumber);
    m_downloader = assets.GetDownloader();
    if (!missing.empty() && !m_downloader->IsBusy()) m_downloader->Start(assets.AssetBundlesCfg(), missing);
    game.engine.routines.start(endWhenStuck(*m_downloader), this);
}

void NextIslandDownloader::frame() {
    if (!m_downloader) return;
    AssetManager& assets = Heart::of(scene())->assetManager;
    const bool complete = assets.getMissingBundlesForIsland(m_islandNumber).empty();
    if (!complete) {
        m_view.show(m_downloader->Update());
        if (!m_downloader->IsDone()) return;
        m_downloader->HandleDone();
    }
    const bool isFull = std::exchange(m_downloader, nullptr)->CantSave();
    // Asks the player before it tries again: a full disk or a broken server would fail again and again.
    if (!assets.getMissingBundlesForIsland(m_islandNumber).empty()) {
        ConnectionChecker& guard = Heart::of(scene())->ConnectionChecker_;
        return guard.ask(answer(), CONNECTION_LOST_POPUP_BUNDLES, true,
            isFull                ? "Can't save! Is the device full?"
            : guard.isConnected() ? "This didn't work. Please try again."
                                  : "");
    }
    remove();
    if (m_onSucess) std::exchange(m_onSucess, {})();
}
