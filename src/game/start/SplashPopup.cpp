/*
 * Shows the splash screen with its buttons hidden until ShowButtons is called. Pressing play
 * raises OnClose, while the other button opens the login options over the screen.
 */
#include "start/SplashPopup.h"

#include "platform/DeviceServices.h"
#include "popups/LoginOptionsPopup.h"
#include "scene/Scene.h"

SplashPopup::SplashPopup(AssetManager& assets) : IPopup(assets) {}
SplashPopup::~SplashPopup() = default;

void SplashPopup::Show() {
    if (!open("Assets/Bundles/popup/CanvasSplashScreen",
            {{"ButtonPlay", [this] { OnClose(); }}, {"SaveProgress", [this] { openLoginOptions(); }}}))
        return;
    m_buttonPlay = m_ui->findBelow("ButtonPlay");
    m_saveProgress = m_ui->findBelow("SaveProgress");
    // If the template lacks a button, its reference is empty and is passed over here and in
    // ShowButtons.
    for (const Ref<SceneObject>& button : {m_buttonPlay, m_saveProgress})
        if (button) button->setActive(false);
}

void SplashPopup::ShowButtons() {
    OnStep("ShowSplashButtons");
    if (m_buttonPlay) m_buttonPlay->setActive(true);
    if (m_saveProgress)
        m_saveProgress->setActive(m_saveProgress->scene()->shared<DeviceServices>().canLogin());
}

void SplashPopup::openLoginOptions() {
    OnStep("LoginOptionsShow");
    // A second press while the options are open makes no second popup.
    if (m_loginOptions) return;
    m_loginOptions = std::make_unique<LoginOptionsPopup>(m_assetManager);
    m_loginOptions->OnClose.connect(*this, [this] {
        m_loginOptions.reset();
        // Asks `canLogin` again, since signing in may have changed the answer.
        ShowButtons();
    });
    m_loginOptions->Show();
}
