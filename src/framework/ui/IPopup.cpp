/*
 * Opens a popup from a template and ties its buttons to code. open makes the object, blocks the
 * moving camera and sends clicks, by button name, to the callbacks that were handed in; Hide
 * destroys the object and gives the camera back. m_holdsCamera keeps both sides in balance: one
 * popup blocks at most once and releases only what it has blocked.
 */
#include "ui/IPopup.h"

#include "base/Log.h"
#include "content/AssetManager.h"
#include "content/CanvasSetup.h"
#include "ui/ButtonForwarder.h"
#include "ui/MovingCameraBlocker.h"
#include "ui/Parts.h"
#include "ui/PopupsManager.h"

void IPopup::DisableMovingCamera() const { m_assetManager.scene().shared<MovingCameraBlocker>().Disable(); }
void IPopup::EnableMovingCamera() const { m_assetManager.scene().shared<MovingCameraBlocker>().Enable(); }
PopupsManager& IPopup::popups() const { return m_assetManager.scene().shared<PopupsManager>(); }

SceneObject* IPopup::open(std::string_view key, std::vector<PopupButton> buttons) {
    m_ui = m_assetManager.instantiate(key);
    if (!m_ui) return nullptr;
    SetCanvasProperties(*m_ui);
    // Set only after the template was found, so a failed open leaves no block behind.
    if (!std::exchange(m_holdsCamera, true)) DisableMovingCamera();
    // A missing button is only logged; the popup opens all the same.
    for (const PopupButton& button : buttons)
        if (!m_ui->findBelow(button.name)) logError("{} has no button '{}'", key, button.name);
    if (auto* forwarder = m_ui->get<ButtonForwarder>())
        forwarder->OnButtonClicked.connect(
            *this, [this, buttons = std::move(buttons)](const std::string& name) {
                // The caller's buttons come first, so a popup that lists its own ButtonCoins
                // replaces the bank below.
                for (const PopupButton& button : buttons)
                    if (button.name == name) return button.press();
                if (name == "ButtonCoins")
                    popups().OpenBankPopup();  // where a popup shows what the player has
            });
    return m_ui.get();
}

void IPopup::Hide() {
    m_assetManager.DestroyAsset(m_ui.get());
    m_ui = nullptr;
    if (std::exchange(m_holdsCamera, false)) EnableMovingCamera();
}

// Needs an open popup: m_ui is null before open and after Hide.
void IPopup::setText(std::string_view part, std::string text) const {
    writePart(*m_ui, part, std::move(text));
}
