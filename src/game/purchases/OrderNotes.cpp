#include "purchases/OrderNotes.h"

#include "data/Digest.h"
#include "player/Whiteboard.h"

namespace {

// The keys begin with these, and then name the order.
constexpr std::string_view goods = "GOODS_OF_", promise = "HAPPY_HOUR_GOLD_", orders = "ASKED_STORE_FOR_";

// What stands behind the order's name, beside the goods' names. Ids are no values there, since they may begin
// with 0 or be too long.
constexpr std::string_view offerIs = "offer=", productIs = "product=", paidLater = "later";

// The store may never answer: the player may end the program while he is asked to pay. So only the last
// orders for a product are kept.
constexpr std::size_t mostWaiting = 50;

std::string keyOf(std::string_view kind, std::string_view name) { return std::string(kind).append(name); }
std::string goodsOf(std::string_view name) { return keyOf(goods, name) + ":"; }

}  // namespace

std::string OrderNotes::add(const BankPrice& shown) {
    if (const auto waiting = waitingFor(shown.id); waiting.size() >= mostWaiting) erase(waiting.front());
    std::string name = Guid::random().text();
    write(name, shown);
    m_state.SetKeyValue(goodsOf(name).append(productIs) + shown.id, 1);
    m_state.SetKeyValue(keyOf(orders, name), 1);
    return name;
}

// The orders of a product that the store hasn't named yet, the last one at the end.
std::vector<std::string> OrderNotes::waitingFor(const std::string& product) const {
    const std::string after = keyOf(":", productIs) + product;
    std::vector<std::string> names;
    for (const auto& [key, entry] : m_state.GetItems())
        if (key.starts_with(goods) && key.ends_with(after))
            names.push_back(key.substr(goods.size(), key.size() - goods.size() - after.size()));
    return names;
}

std::string OrderNotes::find(const StoreProduct& told, const std::string& order) const {
    const auto isNoted = [this](const std::string& name) { return m_state.HaveData(keyOf(promise, name)); };
    for (const std::string& name : {order, told.transactionId, told.placedAs})
        if (isNoted(name)) return name;
    if (!told.placedAs.empty()) return order;  // it was placed elsewhere
    const std::string older = findOlder(told.id);
    const std::vector<std::string> waiting = waitingFor(told.id);
    // Earlier orders were probably given up.
    return isNoted(older) || waiting.empty() ? older : waiting.back();
}

// Older versions gave the store no name. They noted an order under its product, with a number behind it if
// another one that showed something else had taken that, and counted those that showed the same.
std::string OrderNotes::findOlder(const std::string& product) const {
    const auto isPaidLater = [this](const std::string& name) {
        return m_state.HaveData(goodsOf(name).append(paidLater));
    };
    std::string last = product;
    for (const auto& [key, entry] : m_state.GetItems()) {
        const std::string name = key.starts_with(orders) ? key.substr(orders.size()) : "";
        if (entry->Value() < 1 || (name != product && !name.starts_with(product + " "))) continue;
        if (isPaidLater(name) || !isPaidLater(last)) last = name;
    }
    return last;
}

bool OrderNotes::end(const std::string& name) {
    const int left = m_state.valueOf(keyOf(orders, name)) - 1;
    if (left > 0) m_state.SetKeyValue(keyOf(orders, name), left);
    if (left == 0) erase(name);
    return left >= 0;
}

BankPrice OrderNotes::at(const std::string& name) const {
    const std::string before = goodsOf(name);
    BankPrice noted;
    for (const auto& [key, entry] : m_state.GetItems()) {
        if (!key.starts_with(before)) continue;
        std::string what = key.substr(before.size());
        if (what.starts_with(offerIs))
            noted.offerBackOfficeID = what.substr(offerIs.size());
        else if (!what.starts_with(productIs) && what != paidLater)
            noted.payouts.push_back({std::move(what), static_cast<double>(entry->Value())});
    }
    noted.goldBonus = m_state.valueOf(keyOf(promise, name));
    return noted;
}

void OrderNotes::setName(const std::string& order, const BankPrice& sold, bool isOurs) {
    write(order, sold);
    if (isOurs) m_state.SetKeyValue(keyOf(orders, order), 1);
}

bool OrderNotes::isOurs(const std::string& order) const { return m_state.HaveData(keyOf(orders, order)); }

void OrderNotes::forget(const std::string& order, const std::string& product) {
    erase(order);
    // Older versions left the notes under the product.
    if (m_state.valueOf(keyOf(orders, product)) < 1) erase(product);
}

bool OrderNotes::isNote(std::string_view key) {
    return key.starts_with(goods) || key.starts_with(promise) || key.starts_with(orders);
}

void OrderNotes::write(const std::string& name, const BankPrice& shown) {
    for (const auto& [good, amount] : shown.goods())
        m_state.SetKeyValue(goodsOf(name).append(enumName(good)), amount);
    if (!shown.offerBackOfficeID.empty())
        m_state.SetKeyValue(goodsOf(name).append(offerIs) + shown.offerBackOfficeID, 1);
    m_state.SetKeyValue(keyOf(promise, name), shown.goldBonus);
}

void OrderNotes::erase(const std::string& name) {
    std::vector<std::string> old = {keyOf(promise, name), keyOf(orders, name)};
    for (const auto& [key, entry] : m_state.GetItems())
        if (key.starts_with(goodsOf(name))) old.push_back(key);
    for (const std::string& key : old) m_state.RemoveData(key);
}
