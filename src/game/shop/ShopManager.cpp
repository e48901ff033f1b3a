#include "shop/ShopManager.h"

ShopManager::ShopManager(Heart& game) : m_game(game) {
    game.popups.OnBank.connect(*this, [this] { ShowPopup(m_game.Mode() == GameMode::Metagame); });
}

void ShopManager::ShowPopup(bool hideDisplay) {
    if (m_shopLayoutController) return;
    m_shopLayoutController = std::make_unique<ShopLayoutController>(m_game, *this);
    m_shopLayoutController->Show(hideDisplay);
    if (!m_shopLayoutController->GetUI()) HideLayout();
}

void ShopManager::HideLayout() {
    if (!m_shopLayoutController) return;
    m_shopLayoutController.reset();
    OnShopHide();
}
