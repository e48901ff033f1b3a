#include "popups/IPopup.h"

#include "content/AssetManager.h"
#include "content/CanvasSetup.h"
#include "popups/MovingCameraBlocker.h"
#include "popups/PopupsManager.h"
#include "widgets/Parts.h"

void IPopup::DisableMovingCamera() const { m_assetManager.scene().shared<MovingCameraBlocker>().Disable(); }
void IPopup::EnableMovingCamera() const { m_assetManager.scene().shared<MovingCameraBlocker>().Enable(); }
PopupsManager& IPopup::popups() const { return m_assetManager.scene().shared<PopupsManager>(); }

SceneObject* IPopup::open(std::string_view key, std::vector<PopupButton> buttons) {
    m_ui = m_assetManager.instantiate(key);
    if (!m_ui) return nullptr;
    SetCanvasProperties(*m_ui);
    if (!std::exchange(m_holdsCamera, true)) DisableMovingCamera();
    constexpr std::string_view coins = "ButtonCoins";  // shows the player's coins, and opens the shop
    if (m_ui->findBelow(coins) && std::ranges::find(buttons, coins, &PopupButton::button) == buttons.end())
        buttons.push_back({std::string(coins), [this] { popups().OpenBankPopup(); }});
    if (auto* forwarder = m_ui->get<ButtonForwarder>()) forwarder->answer(*this, std::move(buttons));
    return m_ui.get();
}

void IPopup::Hide() {
    // The template is there until the frame ends. Its tweens and delayed calls end now: they may use
    // this popup.
    if (m_ui) m_assetManager.scene().tweens().cancelOf(*m_ui);
    m_assetManager.DestroyAsset(m_ui.get());
    m_ui = nullptr;
    if (std::exchange(m_holdsCamera, false)) EnableMovingCamera();
}

void IPopup::setText(std::string_view part, std::string text) const {
    writePart(*m_ui, part, std::move(text));
}
