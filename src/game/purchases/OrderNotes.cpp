#include "purchases/OrderNotes.h"

#include "player/Whiteboard.h"

namespace {

// The keys begin with these, and then name the place. The number of its orders may be too high: the player
// may end the program while the store asks him to pay.
constexpr std::string_view goods = "GOODS_OF_", promise = "HAPPY_HOUR_GOLD_", orders = "ASKED_STORE_FOR_";

// What stands behind the place, beside the goods' names. The offer's id is no value there, since it may begin
// with 0 or be too long.
constexpr std::string_view offerIs = "offer=", paidLater = "later";

std::string keyOf(std::string_view kind, std::string_view place) { return std::string(kind).append(place); }
std::string goodsOf(std::string_view place) { return keyOf(goods, place) + ":"; }

bool showSame(const BankPrice& one, const BankPrice& other) {
    return one.goods() == other.goods() && one.offerBackOfficeID == other.offerBackOfficeID &&
           one.goldBonus == other.goldBonus;
}

}  // namespace

std::string OrderNotes::add(const BankPrice& shown) {
    std::string place = shown.id;
    BankPrice there = at(place);
    for (int number = 2; !there.payouts.empty() && !showSame(there, shown); ++number) {
        place = shown.id + " " + std::to_string(number);
        there = at(place);
    }
    if (there.payouts.empty()) write(place, shown);
    const std::string key = keyOf(orders, place);
    const int before = m_state.valueOf(key);
    m_state.RemoveData(key);  // the state keeps its keys in the order in which they came, as placeOf needs it
    m_state.SetKeyValue(key, before + 1);
    return place;
}

void OrderNotes::setPaidLater(const std::string& place) {
    if (m_state.valueOf(keyOf(orders, place)) > 0) m_state.SetKeyValue(goodsOf(place).append(paidLater), 1);
}

std::string OrderNotes::placeOf(const std::string& product) const {
    std::string last = product;
    for (const auto& [key, entry] : m_state.GetItems()) {
        const std::string place = key.starts_with(orders) ? key.substr(orders.size()) : "";
        if (entry->Value() < 1 || (place != product && !place.starts_with(product + " "))) continue;
        if (m_state.HaveData(goodsOf(place).append(paidLater))) return place;
        last = place;
    }
    return last;
}

bool OrderNotes::end(const std::string& place) {
    const int left = m_state.valueOf(keyOf(orders, place)) - 1;
    if (left > 0) m_state.SetKeyValue(keyOf(orders, place), left);
    if (left == 0) erase(place);
    return left >= 0;
}

BankPrice OrderNotes::at(const std::string& place) const {
    const std::string before = goodsOf(place);
    BankPrice noted;
    for (const auto& [key, entry] : m_state.GetItems()) {
        if (!key.starts_with(before)) continue;
        std::string what = key.substr(before.size());
        if (what.starts_with(offerIs))
            noted.offerBackOfficeID = what.substr(offerIs.size());
        else if (what != paidLater)
            noted.payouts.push_back({std::move(what), static_cast<double>(entry->Value())});
    }
    noted.goldBonus = m_state.valueOf(keyOf(promise, place));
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

void OrderNotes::write(const std::string& place, const BankPrice& shown) {
    for (const auto& [good, amount] : shown.goods())
        m_state.SetKeyValue(goodsOf(place).append(enumName(good)), amount);
    if (!shown.offerBackOfficeID.empty())
        m_state.SetKeyValue(goodsOf(place).append(offerIs) + shown.offerBackOfficeID, 1);
    m_state.SetKeyValue(keyOf(promise, place), shown.goldBonus);
}

void OrderNotes::erase(const std::string& place) {
    std::vector<std::string> old = {keyOf(promise, place), keyOf(orders, place)};
    for (const auto& [key, entry] : m_state.GetItems())
        if (key.starts_with(goodsOf(place))) old.push_back(key);
    for (const std::string& key : old) m_state.RemoveData(key);
}
