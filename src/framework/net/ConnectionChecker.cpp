/*
 * Holds one waiting callback and one popup. With a connection the callback runs at once. Otherwise
 * ask opens the popup, its buttons come back through handleOnBtnClick, and answer passes on the
 * result.
 */
#include "net/ConnectionChecker.h"

#include "content/AssetManager.h"
#include "content/CanvasSetup.h"
#include "popups/ButtonForwarder.h"
#include "widgets/LocalizationManager.h"
#include "widgets/Parts.h"

void ConnectionChecker::RunIfConnectedToTheInternet(
    MethodToRun callback, std::string_view popup, bool showCloseButton) {
    if (isConnected()) return callback(true);
    ask(std::move(callback), popup, showCloseButton);
}

void ConnectionChecker::ask(
    MethodToRun callback, std::string_view popup, bool showCloseButton, std::string_view why) {
    // An earlier popup goes away here, and its caller is dropped without an answer.
    m_assets.DestroyAsset(m_ui.get());
    m_callback = std::move(callback);
    m_ui = m_assets.instantiate(popup);
    // Without a popup there is no button to press, so the caller is told at once.
    if (!m_ui) return answer(false);
    SetCanvasProperties(*m_ui);
    if (SceneObject* close = m_ui->find("Panel/CloseButton"); close && !showCloseButton)
        close->setActive(false);
    if (!why.empty()) {
        writePart(*m_ui, "Panel/Ribbon/TextTitle", L::t("Download Error"));
        writePart(*m_ui, "Panel/Text", L::t(why));
    }
    if (auto* forwarder = m_ui->get<ButtonForwarder>())
        forwarder->OnButtonClicked.connect(this, &ConnectionChecker::handleOnBtnClick);
}

void ConnectionChecker::handleOnBtnClick(const std::string& name) {
    // Trying again while still offline does nothing, and the popup stays open.
    if (name == "RetryButton" && isConnected()) answer(true);
    if (name == "CloseButton") answer(false);
}

// Closes the popup, then calls back. In this order, because the callback may open the popup again.
void ConnectionChecker::answer(bool connected) {
    m_assets.DestroyAsset(m_ui.get());
    m_ui = nullptr;
    // Emptied before the call, so that a callback stored during it isn't lost.
    if (const MethodToRun callback = std::exchange(m_callback, nullptr)) callback(connected);
}
