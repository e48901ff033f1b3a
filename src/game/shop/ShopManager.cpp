#include "shop/ShopManager.h"

#include "offers/SpecialOfferController.h"
#include "ui/Parts.h"

ShopManager::ShopManager(Heart& game) : m_game(game) {
    game.popups.OnBank.connect(*this, [this] { ShowPopup(m_game.Mode() == GameMode::Metagame); });
    game.popups.AddApplicant(*this, PopupID::HappyHourAnnouncement, [this] { announceHappyHour(); });
}

void ShopManager::begin() {
    m_game.feature<SpecialOfferController>()->OnHappyHour.connect(
        *this, [this] { SetAutoOpenPopupID(PopupID::HappyHourAnnouncement); });
}

void ShopManager::ShowPopup(bool hideDisplay) {
    if (m_shopLayoutController) return;
    m_shopLayoutController = std::make_unique<ShopLayoutController>(m_game, *this);
    m_shopLayoutController->Show(hideDisplay);
    if (!m_shopLayoutController->GetUI()) HideLayout();
}

void ShopManager::announceHappyHour() {
    const SceneObject* shown =
        m_announcement.ask(m_game.assetManager, "Assets/Bundles/popup/specialOffer/SpecialOfferHappyHour",
            {{"ButtonShop", [this] { m_game.popups.OpenBankPopup(); }}, {"ButtonClose"}});
    if (shown)
        writePart(*shown, "Panel/bg01/redRibbonPr/TextT",
            fmt::format("+{}%", m_game.feature<PurchaseService>()->greatestHappyHourPercent()));
}

void ShopManager::HideLayout() {
    if (!m_shopLayoutController) return;
    m_shopLayoutController.reset();
    m_game.popups.OnShopHide();
}
