#pragma once

#include "base/Event.h"
#include "content/BankPrice.h"

// The store where players buy with money. A purchase stays open until it is confirmed. Until then
// the store tells of it again at each start, so that nothing that was paid for is lost.

struct StoreProduct {
    std::string id;
    std::vector<BankPrice::Payout> payouts;  // what it gives
    std::string localizedPrice = {};         // "4,99 €"
    double price = 0;
    std::string currency = {};
    std::string transactionId = {}, receipt = {};  // of a purchase
};

enum class PurchaseFailureReason {
    PurchasingUnavailable,
    ProductUnavailable,
    SignatureInvalid,
    UserCancelled,
    PaymentDeclined,
    PaidLater,  // the store tells of the purchase when the money is there
    NotHeard,   // paid, but the server hasn't confirmed it: the store tells of it again at the next start
    Unknown,
};

class StorePurchasing : public Tracked {
public:
    [[nodiscard]] virtual bool available() const = 0;  // on this device
    virtual void initialize(std::vector<StoreProduct> products) = 0;
    Event<> OnInitialized, OnInitializeFailed;

    // The products and their prices, once the store is initialized.
    [[nodiscard]] virtual const std::vector<StoreProduct>& products() const = 0;
    virtual void buy(const std::string& product) = 0;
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
    void buy(const std::string&) override {}
    void confirm(const StoreProduct&) override {}

private:
    std::vector<StoreProduct> m_none;
};
