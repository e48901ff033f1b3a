#pragma once

#include "base/Ref.h"
#include "scene/SceneObject.h"

#include <functional>
#include <string_view>

class AssetManager;

inline constexpr std::string_view CONNECTION_LOST_POPUP_BUNDLES =
    "Assets/Bundles/popup/ConnectionLost_bundles";

// Runs what needs the internet. Without a connection it first asks the player to see to it.
class ConnectionChecker : public Tracked {
public:
    using MethodToRun = std::function<void(bool connected)>;

    ConnectionChecker(std::function<bool()> online, AssetManager& assets)
        : m_online(std::move(online)), m_assets(assets) {}
    [[nodiscard]] bool isConnected() const { return m_online(); }

    // Calls back at once when there is a connection. Else the popup waits until there is one, or,
    // where it may be closed, until the player gives up. It answers one caller: a second call takes
    // the place of the first.
    void RunIfConnectedToTheInternet(MethodToRun callback, std::string_view popup, bool showCloseButton);
    // Asks in any case, before something is tried again that failed in spite of the connection.
    void ask(MethodToRun callback, std::string_view popup, bool showCloseButton);

private:
    void handleOnBtnClick(const std::string& name);
    void answer(bool connected);

    std::function<bool()> m_online;
    AssetManager& m_assets;
    MethodToRun m_callback;
    Ref<SceneObject> m_ui;
};
