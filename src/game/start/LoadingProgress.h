#pragma once

#include "content/NewVersionCheckLogic.h"
#include "scene/ComponentType.h"

#include <functional>
#include <vector>

class AssetBundlesDownloader;
class Image;
class LocalizationManager;
class Text;

// The loading screen, which also drives the start: it runs the steps that are queued for it, and moves on
// between frames.
class LoadingProgress : public Component {
public:
    void Init();  // finds its parts, and translates them

    // Steps queue the next ones, which then run in the same frame if it isn't late, else in the next.
    std::vector<std::function<void()>> OnUpdate;

    Event<> OnVersionCheckSuccede;
    // Lets the start wait until the game knows whether the store has a newer version. It goes on if there is
    // none, or if the store can't be asked.
    void SetNewVersionCheckLogic(const ContentServices& services, const std::string& appVersion);
    void SetBundleDownloader(AssetBundlesDownloader& downloader);

protected:
    void frame() override;

private:
    bool waitsForVersion();
    void followDownload();
    void runSteps();
    void setProgress(float progress);
    void handleForceUpdate();

    Ref<Text> m_textPercent, m_progress_operation_text;
    Ref<Image> m_progressBar;
    std::optional<NewVersionCheckLogic> m_versionCheckLogic;
    Ref<AssetBundlesDownloader> m_bundleDownloader;
    float m_preLoadProgress = 0;
    bool m_stopped = false;  // the player has to update first
};
