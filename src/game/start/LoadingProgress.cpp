/*
 * Drives the loading screen once a frame in a fixed order: the version check, the queued steps,
 * then the download. A pending check or a forced update ends the frame early, so no queued step
 * runs before the version is accepted. The bar grows by a fixed amount with each round of steps
 * until a download replaces that with its own progress. When the download is done, the count
 * begins again at 0 for the steps that follow.
 */
#include "start/LoadingProgress.h"

#include "Engine.h"
#include "Feature.h"
#include "base/Faults.h"
#include "base/Log.h"
#include "base/Random.h"
#include "content/AssetBundlesDownloader.h"
#include "content/AssetManager.h"
#include "content/CanvasSetup.h"
#include "text/Text.h"
#include "ui/Text.h"
#include "widgets/ClickButton.h"
#include "widgets/LocalizationManager.h"

#include <chrono>

namespace {

constexpr std::string_view DOWNLOADING_BUNDLES_TEXT = "Downloading additional content...";

struct LoadingScreenTips {
    std::vector<std::string> tips;
    RECORD(LoadingScreenTips, tips)
};

// Gives an empty text when the resource is missing, unreadable or has no tips, so a bad list of
// tips doesn't stop the start.
std::string randomTip() {
    const std::optional<std::string> text = readResource("LoadingScreenTips");
    if (!text) return {};
    try {
        const auto tips = readRecord<LoadingScreenTips>(*text, "LoadingScreenTips").tips;
        LooseRandom random;
        return tips.empty() ? ""
                            : tips[static_cast<std::size_t>(random.range(0, static_cast<int>(tips.size())))];
    } catch (const DataError& error) {
        logError("Failed to load manifest from text:{}, message:{}", *text, error.what());
        return {};
    }
}

// Added once for each round of queued steps, so five rounds bring the bar to 10 %.
constexpr float progressOfAStep = 0.02f;

}  // namespace

void LoadingProgress::Init() {
    SetCanvasProperties(object());
    for (Text* text : object().getAllBelow<Text>()) {
        if (text->object().name() == "TextPrecent") m_textPercent = text;
        if (text->object().name() == "Tip") text->setText(L::t(randomTip()));
    }
    for (Image* image : object().getAllBelow<Image>())
        if (!m_progressBar && image->object().name() == "ProgressBar") m_progressBar = image;
    m_progress_operation_text = object().find<Text>("TextHolder/Text");
    setProgress(0);
}

void LoadingProgress::SetNewVersionCheckLogic(
    const ContentServices& services, const std::string& appVersion) {
    m_versionCheckLogic.emplace(services, appVersion);
}

void LoadingProgress::SetBundleDownloader(AssetBundlesDownloader& downloader) {
    m_bundleDownloader = downloader;
    if (m_progress_operation_text) m_progress_operation_text->setText(L::t(DOWNLOADING_BUNDLES_TEXT));
}

void LoadingProgress::setProgress(float progress) {
    // The number of rounds isn't known beforehand: 60 of them would add up to 1.2, which is shown
    // as 100 %.
    const float shown = std::min(progress, 1.f);
    if (m_textPercent) m_textPercent->setText(fillText("{0:0} %", shown * 100));
    if (m_progressBar) m_progressBar->setFillAmount(shown);
    if (SceneObject* star = object().find("Bar/ProgressBar/Star"))
        star->setAnchors({{shown, 0.5f}, {shown, 0.5f}});
}

void LoadingProgress::frame() {
    if (m_stopped) return;
    if (waitsForVersion()) return;
    runSteps();
    followDownload();
}

// Runs steps one after the other while the frame has time left.
void LoadingProgress::runSteps() {
    if (OnUpdate.empty()) return;
    using Time = std::chrono::steady_clock;
    // The time is looked at only between rounds. At least one round runs in a frame, and a slow
    // step can exceed the 25 ms.
    const Time::time_point enough = Time::now() + std::chrono::milliseconds(25);
    do {
        // The queue is emptied before the loop, so a step may add to OnUpdate without disturbing
        // the list being walked. What it adds runs in the next round.
        for (const std::function<void()>& step : std::exchange(OnUpdate, {}))
            guarded("step of the start", nullptr, step);
        m_preLoadProgress += progressOfAStep;
    } while (!OnUpdate.empty() && Time::now() < enough);
    setProgress(m_preLoadProgress);
}

bool LoadingProgress::waitsForVersion() {
    if (!m_versionCheckLogic) return false;
    if (!m_versionCheckLogic->Update()) return true;
    // Read before the reset, which destroys the check and so makes it run only once.
    const bool update = m_versionCheckLogic->IsNeedForceUpdate();
    m_versionCheckLogic.reset();
    if (update)
        handleForceUpdate();
    else
        OnVersionCheckSuccede();
    // True also stops the frame in which an update turns out to be needed. Otherwise the frame
    // goes on to the steps that the handler has just queued.
    return update;
}

void LoadingProgress::followDownload() {
    AssetBundlesDownloader* downloader = m_bundleDownloader.get();
    if (!downloader) return;
    setProgress(downloader->Update());
    if (!downloader->IsDone()) return;
    // Forgotten and reset before HandleDone(), so that what it sets off can queue steps or set
    // another download.
    m_bundleDownloader = nullptr;
    m_preLoadProgress = 0;
    downloader->HandleDone();
}

void LoadingProgress::handleForceUpdate() {
    // Nothing here sets this back, so frame() does no more work and the start ends at this panel.
    m_stopped = true;
    if (SceneObject* panel = object().find("NewVersion")) panel->setActive(true);
    ClickButton* button = object().find<ClickButton>("NewVersion/Panel/UpdateButton");
    if (!button) return;
    const Engine& engine = Heart::of(scene())->engine;
    button->object().setActive(!engine.settings.storeId.empty());
    button->OnClick.connect(*this,
        [&engine] { engine.device.openLink(engine.settings.server("store") + engine.settings.storeId); });
}
