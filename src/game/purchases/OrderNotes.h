#pragma once

#include "content/BankPrice.h"

class Whiteboard;

// What the player saw when he ordered something. His state holds it until that has arrived.
//
// Until an order is paid, the store names only its product, and several orders for that may be on their way.
// So each order gets a place when it is made: the product's id, with a number behind it if another order that
// showed something else has taken that. Orders that showed the same share a place. As soon as the store has
// named an order, its notes lie under that name.
class OrderNotes {
public:
    explicit OrderNotes(Whiteboard& state) : m_state(state) {}

    // Notes a new order, with the extra gold that a happy hour promises. Returns its place.
    std::string add(const BankPrice& shown);
    void setPaidLater(const std::string& place);
    // The place of the order that the store means when it speaks of a product: the first one that is paid
    // later. Otherwise the last one, since earlier ones were probably given up.
    [[nodiscard]] std::string placeOf(const std::string& product) const;
    // One order of that place is no longer waited for. Returns false if there was none.
    bool end(const std::string& place);

    // What is noted at a place, or under an order's name. Has no payouts if that is nothing.
    [[nodiscard]] BankPrice at(const std::string& place) const;

    // The store has named an order.
    void setName(const std::string& order, const BankPrice& sold, bool isOurs);
    [[nodiscard]] bool isOurs(const std::string& order) const;  // it was placed on this device
    void forget(const std::string& order, const std::string& product);

    [[nodiscard]] static bool isNote(std::string_view key);  // a key of the player's state

private:
    void write(const std::string& place, const BankPrice& shown);
    void erase(const std::string& place);

    Whiteboard& m_state;
};
