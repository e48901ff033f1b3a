#include "ui/SplashPopup.h"

void SplashPopup::Show() {
    if (!open("Assets/Bundles/popup/CanvasSplashScreen", {{"ButtonPlay", [this] { OnClose(); }}})) return;
    m_buttonPlay = m_ui->findBelow("ButtonPlay");
    m_saveProgress = m_ui->findBelow("SaveProgress");
    for (const Ref<SceneObject>& button : {m_buttonPlay, m_saveProgress})
        if (button) button->setActive(false);
}

// "SaveProgress" stays hidden: there is nothing yet that one could sign in to.
void SplashPopup::ShowButtons() {
    if (m_buttonPlay) m_buttonPlay->setActive(true);
}
