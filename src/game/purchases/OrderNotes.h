#pragma once

#include "platform/StorePurchasing.h"

class Whiteboard;

// What the player saw when he ordered something. His state holds it until that has arrived.
//
// Several orders for one product may be on their way, each with other goods. So each has notes of its own.
// They lie under the name that this game gives it and that the store brings back, and once it is paid, under
// the store's own name for it.
class OrderNotes {
public:
    explicit OrderNotes(Whiteboard& state) : m_state(state) {}

    // Notes a new order, with the extra gold that a happy hour promises. Returns its name for the store.
    std::string add(const BankPrice& shown);
    // The name under which the notes of the order lie of which the store speaks. `order` is the store's own
    // name for it.
    [[nodiscard]] std::string find(const StoreProduct& told, const std::string& order) const;
    // One order of that name is no longer waited for. Returns false if there was none.
    bool end(const std::string& name);

    [[nodiscard]] BankPrice at(const std::string& name) const;  // has no payouts if nothing is noted there

    // The store has named an order.
    void setName(const std::string& order, const BankPrice& sold, bool isOurs);
    [[nodiscard]] bool isOurs(const std::string& order) const;  // it was placed on this device
    void forget(const std::string& order, const std::string& product);

    [[nodiscard]] static bool isNote(std::string_view key);  // a key of the player's state

private:
    [[nodiscard]] std::vector<std::string> waitingFor(const std::string& product) const;
    [[nodiscard]] std::string findOlder(const std::string& product) const;
    void write(const std::string& name, const BankPrice& shown);
    void erase(const std::string& name);

    Whiteboard& m_state;
};
