#pragma once

#include "scene/SceneObject.h"

inline constexpr std::string_view LOADING_MAP_POPUP = "Assets/Bundles/popup/LoadingMap";

class AssetBundlesDownloader;
class Image;
class MetaGame;
class Text;

// The bar and the percentage of a loading popup.
class LoadingProgressView {
public:
    LoadingProgressView() = default;
    explicit LoadingProgressView(const SceneObject& popup);
    void show(float part) const;

private:
    Ref<Image> m_progress_image;
    Ref<Text> m_progress_text;
};

// Takes the player to another island, behind the loading popup: one step a frame, so that the bar keeps
// moving. It lives on an object of its own, which ends with it.
class NextIslandLoader : public Component {
public:
    void InitLoader(
        MetaGame& metaGame, int island_number, SceneObject* loadingPopup, std::function<void()> onComplete);

protected:
    void start() override;
    void frame() override;

private:
    struct Step;
    static const Step steps[];
    void unloadRegions();
    void unloadBundles();
    void loadBundles();
    void waitForPictures();
    void createRegion();
    void updateNavigation();
    void restoreCharacters();
    void showDisplay();
    void complete();

    Ref<MetaGame> m_metaGame;
    int m_island = 1;
    Ref<SceneObject> m_loadingPopup;
    std::function<void()> m_onComplete;
    LoadingProgressView m_view;
    std::size_t m_loading_step = 0;
    int m_create_item_index = 0;  // the next region
    float m_async_progress_time = 0;
};

// Fetches what the device lacks of an island before the player is taken there. It lives on the loading popup.
// A player who gives up stays where he is.
class NextIslandDownloader : public Component {
public:
    void Init(int island_number, std::function<void()> onSuccess, std::function<void()> onFailed);

protected:
    void frame() override;

private:
    [[nodiscard]] std::function<void(bool)> answer();
    void handleConnection(bool connected);

    int m_islandNumber = 1;
    std::function<void()> m_onSucess, m_onFailed;
    LoadingProgressView m_view;
    Ref<AssetBundlesDownloader> m_downloader;  // while it fetches
};
