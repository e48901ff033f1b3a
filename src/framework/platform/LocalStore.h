#pragma once

#include "files/Files.h"
#include "platform/StorePurchasing.h"
#include "time/Tweens.h"

// A store on this machine, to try purchases with: nobody pays. The setting `localStore` names its file:
//
//     { "currency": "EUR", "products": {
//         "gold_4.99": { "price": 4.99 },
//         "gold_0.99": { "price": 0.99, "answer": "cancelled" } } }
//
// The answer is "bought" unless the file says "cancelled", "declined" or "later"; "later" is paid, but told
// only at the next start. The answer comes after half a second, or after as many seconds as `after` says.
class LocalStore : public StorePurchasing {
public:
    LocalStore(Path prices, Path folder, Tweens& tweens);

    [[nodiscard]] bool available() const override { return true; }
    void initialize(std::vector<StoreProduct> products) override;
    [[nodiscard]] const std::vector<StoreProduct>& products() const override { return m_products; }
    void buy(const std::string& product, const std::string& order) override;
    void confirm(const StoreProduct& purchase) override;

private:
    struct Order {
        std::string id, product, placedAs;
        RECORD(Order, id, product, placedAs)
    };
    struct Offered {
        double price = 0;
        std::string answer = "bought";
        Seconds after = 0.5;
        RECORD(Offered, price, answer, after)
    };
    struct Prices {
        std::string currency = "USD";
        FileMap<std::string, Offered> products;
        RECORD(Prices, currency, products)
    };
    void readOrders();
    [[nodiscard]] StoreProduct purchaseOf(const Order& order) const;
    void save() const;

    Path m_pricesFile, m_ordersFile;
    Tweens& m_tweens;
    Prices m_prices;
    std::vector<StoreProduct> m_products;
    std::vector<Order> m_open;  // paid, and not confirmed
};
