/*
 * Plays a store on this machine from two files: a price list that is only read, and the open
 * orders, which are rewritten when one is added or confirmed. `initialize` has to come first,
 * since `buy` looks offers up in the prices it loads. A paid order enters `m_open` and stays there
 * until `confirm` takes it out, so a later `initialize` tells of it again. Events go out through
 * the tweens, except the failure of an unknown product, which is raised inside `buy`.
 */
#include "platform/LocalStore.h"

#include "base/Log.h"
#include "data/Digest.h"
#include "data/Record.h"

namespace {

constexpr Seconds thinks = 0.5;  // a store takes its time before it answers

}  // namespace

LocalStore::LocalStore(Path prices, Path folder, Tweens& tweens)
    : m_pricesFile(std::move(prices)),
      m_ordersFile(std::move(folder) / "open-orders.json"),
      m_tweens(tweens) {}

void LocalStore::initialize(std::vector<StoreProduct> products) {
    try {
        // A missing file is replaced by a text that is no JSON, so it ends in the catch below like
        // a damaged one.
        m_prices = readRecord<Prices>(
            readTextFileOrThrow(m_pricesFile).value_or("there is none"), m_pricesFile.native());
        readOrders();
    } catch (const DataError& error) {
        logError("The local store stays closed: {}", error.what());
        m_tweens.call(
            0, [this] { OnInitializeFailed(); }, this);
        return;
    }
    m_products.clear();
    for (StoreProduct& product : products) {
        // A product without a price in the file isn't sold: it is dropped here and missing from
        // `products()`.
        const auto known = m_prices.products.find(product.id);
        if (known == m_prices.products.end()) continue;
        product.price = known->second.price;
        product.currency = m_prices.currency;
        product.localizedPrice = fmt::format("{:.2f} {}", product.price, product.currency);
        m_products.push_back(std::move(product));
    }
    m_tweens.call(
        thinks,
        [this] {
            OnInitialized();
            // Loops over a copy, because a listener may call `confirm`, which erases from `m_open`
            // and would invalidate the loop's iterators.
            for (const Order& order : std::vector(m_open)) OnPurchased(purchaseOf(order));
        },
        this);
}

// Reads the open orders. If their file is damaged they are lost, but new orders can be placed.
void LocalStore::readOrders() {
    m_open.clear();
    const std::optional<std::string> text = readTextFileOrThrow(m_ordersFile);
    if (!text) return;
    try {
        m_open = readRecord<std::vector<Order>>(*text, m_ordersFile.native());
    } catch (const DataError& error) {
        logWarning("{}", error.what());
        setAside(m_ordersFile);
    }
}

// What the store says of an order, even if its product isn't sold any more.
StoreProduct LocalStore::purchaseOf(const Order& order) const {
    const auto product = std::ranges::find(m_products, order.product, &StoreProduct::id);
    StoreProduct purchase = product == m_products.end() ? StoreProduct{order.product, {}} : *product;
    purchase.transactionId = order.id;
    purchase.receipt = writeRecord(order);
    purchase.placedAs = order.placedAs;
    return purchase;
}

void LocalStore::buy(const std::string& id, const std::string& placedAs) {
    // The new GUID becomes the purchase's `transactionId`, by which `confirm` finds the order
    // again.
    const Order order{Guid::random().text(), id, placedAs};
    const auto offered = m_prices.products.find(id);
    if (offered == m_prices.products.end())
        return OnPurchaseFailed(purchaseOf(order), PurchaseFailureReason::ProductUnavailable);
    m_tweens.call(
        offered->second.after,
        [this, order, answer = offered->second.answer] {
            using enum PurchaseFailureReason;
            if (answer == "cancelled") return OnPurchaseFailed(purchaseOf(order), UserCancelled);
            if (answer == "declined") return OnPurchaseFailed(purchaseOf(order), PaymentDeclined);
            // From here on the order is paid. It is saved before a listener hears of it, so that
            // it survives if the game ends in between. "later" is saved too, and so reaches
            // `OnPurchased` at the next start.
            m_open.push_back(order);
            save();
            if (answer == "later") return OnPurchaseFailed(purchaseOf(order), PaidLater);
            OnPurchased(purchaseOf(order));
        },
        this);
}

void LocalStore::confirm(const StoreProduct& purchase) {
    std::erase_if(m_open, [&](const Order& order) { return order.id == purchase.transactionId; });
    save();
}

void LocalStore::save() const { replaceFile(m_ordersFile, writeRecord(m_open)); }
