#pragma once

#include "popups/OwnedPopup.h"
#include "purchases/PurchaseService.h"
#include "shop/NewShopWindowHelper.h"

class ShopManager;
class SpecialOfferController;

// The shop's window: a short page that suits what the player spends, and behind its last card the whole
// range. Each row shows its price and its goods.
class ShopLayoutController : public IPopup {
public:
    ShopLayoutController(Heart& game, ShopManager& shop, const ShopOpening& from);
    void Show(bool hideMetaUI);
    void SwitchToExtended();

    // Called by the pages to add their rows
    void addRegularPack(const BankPrice& product, SceneObject& parent);
    void addRegularGold(const BankPrice& product, SceneObject& parent);
    void addSpecialOffer(const SpecialOffer& offer, SceneObject& parent);
    [[nodiscard]] const BankPrice* productNamed(std::string_view id) const;
    [[nodiscard]] const std::vector<BankPrice>& bankList() const { return m_bankList; }
    [[nodiscard]] SpecialOfferController& offers() const { return m_offers; }
    [[nodiscard]] Heart& game() const { return m_game; }
    [[nodiscard]] NewShopWindowHelper& seen() { return m_seen; }

private:
    void close();
    void FadeOutScroll(std::function<void()> then);
    [[nodiscard]] bool levelsBringCoins() const;
    void showPage(std::string_view page, std::string_view other);
    SceneObject* addRow(
        std::string_view key, SceneObject& parent, const BankPrice& product, std::function<void()> buy);
    void addBoosters(const Purse::Amounts& goods, const SceneObject& row);
    void buy(const BankPrice& product, const SpecialOffer* offer);
    void OnPurchaseComplete(const BankPrice& product);
    void OnPurchaseFailed(const StoreProduct* product, PurchaseFailureReason reason);

    Heart& m_game;
    ShopManager& m_shopManager;
    PurchaseService& m_purchases;
    SpecialOfferController& m_offers;
    std::vector<BankPrice> m_bankList;
    NewShopWindowHelper m_seen;
    OwnedPopup m_question;
    std::string m_buying;  // the product that is being bought, by the store's name; empty: none
    bool m_closed = false;
};
