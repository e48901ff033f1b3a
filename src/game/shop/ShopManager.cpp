#include "shop/ShopManager.h"

#include "events/GameEventsManager.h"
#include "offers/SpecialOfferController.h"
#include "popups/OpenQuestion.h"
#include "popups/PopupID.h"
#include "widgets/Parts.h"

ShopManager::ShopManager(Heart& game) : m_game(game) {
    game.popups.OnBank.connect(*this, [this](ShopOpening from) {
        const bool onIsland = m_game.Mode() == GameMode::Metagame;
        if (!onIsland && from.location == PlayerLocation::Meta) from.location = PlayerLocation::Level;
        ShowPopup(onIsland, from);
    });
}

void ShopManager::begin() {
    m_game.popups.AddApplicant(m_game.feature<GameEventsManager>()->getGameEvent(EventType::HAPPY_HOUR),
        PopupID::HappyHourAnnouncement, [this] { announceHappyHour(); });
}

void ShopManager::ShowPopup(bool hideDisplay, const ShopOpening& from) {
    if (m_shopLayoutController) return;
    m_shopLayoutController = std::make_unique<ShopLayoutController>(m_game, *this, from);
    m_shopLayoutController->Show(hideDisplay);
    if (!m_shopLayoutController->GetUI()) HideLayout();
}

void ShopManager::announceHappyHour() {
    const auto runs = [this] { return m_game.feature<SpecialOfferController>()->happyHour(); };
    if (!runs()) return;  // there is no store
    const auto toShop = [this] {
        m_game.popups.OpenBankPopup(
            {ShopWindowTrigger::HappyHourAnnouncement, PlayerLocation::HappyHourAnnouncement});
    };
    SceneObject* shown = m_announcement.ask(m_game.assetManager,
        "Assets/Bundles/popup/specialOffer/SpecialOfferHappyHour", {{"ButtonShop", toShop}, {"ButtonClose"}});
    if (!shown) return;
    OpenQuestion::on(*shown, runs, [this] { m_announcement.close(); });
    m_game.feature<GameEventsManager>()->getGameEvent(EventType::HAPPY_HOUR).OnAnnouncementPopupShown();
    writePart(*shown, "Panel/bg01/redRibbonPr/TextT",
        fmt::format("+{}%", m_game.feature<PurchaseService>()->greatestHappyHourPercent()));
}

void ShopManager::HideLayout() {
    if (!m_shopLayoutController) return;
    OnWindowSeen(m_shopLayoutController->seen());
    m_shopLayoutController.reset();
    m_game.popups.OnShopHide();
}
