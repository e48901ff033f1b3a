#include "ui/SplashPopup.h"

#include "content/AssetManager.h"
#include "meta/CanvasSetup.h"
#include "ui/ButtonForwarder.h"

void SplashPopup::Show() {
    m_ui = m_assetManager.instantiate("Assets/Bundles/popup/CanvasSplashScreen");
    if (!m_ui) return;
    SetCanvasProperties(*m_ui);
    if (auto* buttons = m_ui->get<ButtonForwarder>())
        buttons->OnButtonClicked.connect(this, &SplashPopup::handleButtonClicked);
    m_buttonPlay = m_ui->findBelow("ButtonPlay");
    m_saveProgress = m_ui->findBelow("SaveProgress");
    for (const Ref<SceneObject>& button : {m_buttonPlay, m_saveProgress})
        if (button) button->setActive(false);
}

// "SaveProgress" stays hidden: there is nothing yet that one could sign in to.
void SplashPopup::ShowButtons() {
    if (m_buttonPlay) m_buttonPlay->setActive(true);
}

void SplashPopup::handleButtonClicked(const std::string& name) {
    if (name == "ButtonPlay") OnClose();
}

void SplashPopup::Hide() { m_assetManager.DestroyAsset(m_ui.get()); }
