#pragma once

#include "base/Ref.h"
#include "scene/SceneObject.h"

#include <functional>
#include <string_view>

class AssetManager;

inline constexpr std::string_view CONNECTION_LOST_POPUP_BUNDLES =
    "Assets/Bundles/popup/ConnectionLost_bundles";

// Runs what needs the internet. Without a connection it first asks the player to restore it.
class ConnectionChecker : public Tracked {
public:
    using MethodToRun = std::function<void(bool connected)>;

    ConnectionChecker(std::function<bool()> online, AssetManager& assets)
        : m_online(std::move(online)), m_assets(assets) {}
    [[nodiscard]] bool isConnected() const { return m_online(); }

    // Calls back at once when there is a connection. Otherwise a popup opens. The call then comes when the
    // player tries again with a connection, or gives up by the close button. Only one caller can wait: a
    // second call replaces the first.
    void RunIfConnectedToTheInternet(MethodToRun callback, std::string_view popup, bool showCloseButton);
    // Opens the popup even with a connection: for a download that has failed in spite of it. `why` says that
    // in English; without it the popup speaks of the connection.
    void ask(MethodToRun callback, std::string_view popup, bool showCloseButton, std::string_view why = {});

private:
    void handleOnBtnClick(const std::string& name);
    void answer(bool connected);

    std::function<bool()> m_online;
    AssetManager& m_assets;
    MethodToRun m_callback;
    Ref<SceneObject> m_ui;
};
