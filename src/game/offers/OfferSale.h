#pragma once

#include "base/Event.h"
#include "content/BankPrice.h"
#include "content/SpecialOffer.h"
#include "platform/StorePurchasing.h"
#include "scene/SceneObject.h"

class Heart;
class PurchaseService;

// Sells special offers in the places that a popup has for them. Each place shows what is in the offer and
// what it costs, and has a button that buys it.
class OfferSale : public Tracked {
public:
    explicit OfferSale(Heart& game, bool outOfGold = false);
    ~OfferSale() override;

    // `offer` has to live as long as this object.
    void show(const SceneObject& place, const SpecialOffer& offer);
    Event<const SpecialOffer&> Bought;
    [[nodiscard]] bool buying() const { return !m_buying.empty(); }
    // Whether bought goods are still flying to the counters. No press may interrupt that.
    [[nodiscard]] bool thanks() const { return m_thanks; }

private:
    void handleBuyClick(const SpecialOffer& offer);
    void OnPurchaseComplete(const BankPrice& product);
    void OnPurchaseFailed(const StoreProduct* product, PurchaseFailureReason reason);
    void deactivateLoading();
    void tellSeen(bool bought) const;

    Heart& m_game;
    PurchaseService& m_purchaseService;
    std::vector<const SpecialOffer*> m_shown;
    std::string m_buying;  // the product that is being bought, by the store's name; empty: none
    Ref<SceneObject> m_loadingPopup;
    bool m_outOfGold;
    Seconds m_shownAt;
    bool m_thanks = false;
};
