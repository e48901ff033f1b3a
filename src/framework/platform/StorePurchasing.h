#pragma once

#include "base/Event.h"
#include "content/BankPrice.h"
#include "data/NamedEnum.h"

// The store where players buy with money. A purchase stays open until it is confirmed. Until then the store
// tells of it again at each start, so that nothing that was paid for is lost.

struct StoreProduct {
    std::string id;
    std::vector<BankPrice::Payout> payouts;  // what it gives
    std::string localizedPrice = {};         // "4,99 €"
    double price = 0;
    std::string currency = {};
    std::string transactionId = {}, receipt = {};  // of a purchase
    // The name that `buy` was given for the purchase. Empty if it was placed without one.
    std::string placedAs = {};
};

// PaidLater: the store tells of the purchase when the money is there.
// NotHeard: paid, but the server hasn't confirmed it; the store tells of it again at the next start.
// CantSave: nothing was ordered, because this device couldn't remember the order.
// clang-format off
#define PURCHASE_FAILURES(value) \
    value(PurchasingUnavailable, 0) value(ProductUnavailable, 1) value(SignatureInvalid, 2) \
    value(UserCancelled, 3) value(PaymentDeclined, 4) value(PaidLater, 5) value(NotHeard, 6) \
    value(Unknown, 7) value(CantSave, 8)
// clang-format on
NAMED_ENUM(PurchaseFailureReason, int, PURCHASE_FAILURES)

class StorePurchasing : public Tracked {
public:
    [[nodiscard]] virtual bool available() const = 0;  // on this device
    virtual void initialize(std::vector<StoreProduct> products) = 0;
    Event<> OnInitialized, OnInitializeFailed;

    // The products and their prices, once the store is initialized.
    [[nodiscard]] virtual const std::vector<StoreProduct>& products() const = 0;
    // Each later word of the store about this order brings back `order`, a GUID: also after a new start, and
    // when the money comes days later. So it can't be taken for another order of the same product.
    virtual void buy(const std::string& product, const std::string& order) = 0;
    Event<const StoreProduct&> OnPurchased;  // paid, and open
    Event<const StoreProduct&, PurchaseFailureReason> OnPurchaseFailed;

    virtual void confirm(const StoreProduct& purchase) = 0;  // called once its goods have arrived
};

// For devices without a store.
class NoStore : public StorePurchasing {
public:
    [[nodiscard]] bool available() const override { return false; }
    void initialize(std::vector<StoreProduct>) override { OnInitializeFailed(); }
    [[nodiscard]] const std::vector<StoreProduct>& products() const override { return m_none; }
    void buy(const std::string&, const std::string&) override {}
    void confirm(const StoreProduct&) override {}

private:
    std::vector<StoreProduct> m_none;
};
