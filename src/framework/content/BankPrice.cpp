/*
 * Turns the separate numbers of a product into one list of payouts, and reads fields back from
 * that list. AddRewards fills the list from the fields; SetGoldFromPayout and
 * SetBackofficeIDFromPayout go the other way, so the payouts have to be there first. The offer's
 * id travels in the same list, as the quantity of a payout with a subtype of its own.
 */
#include "content/BankPrice.h"

#include "base/Log.h"
#include "data/RecordNumber.h"
#include "player/Good.h"
#include "text/Text.h"

#include <algorithm>

using enum WhiteboardPredefinedId;

BankPrice::BankPrice(std::string product, std::string_view goldText) : id(std::move(product)) {
    std::string digits;
    // Drops commas and words: "1,200 coins" leaves "1200".
    std::ranges::copy_if(
        goldText, std::back_inserter(digits), [](char c) { return (c >= '0' && c <= '9') || c == '.'; });
    gold = numberFrom<int>(digits).value_or(0);
}

void BankPrice::AddReward(WhiteboardPredefinedId key, int amount) {
    if (amount > 0) payouts.push_back({std::string(enumName(key)), static_cast<double>(amount)});
}

void BankPrice::AddRewards() {
    for (const Good* good : goodsInOrder(&Good::Places::paid))
        if (const int* amount = numberNamed(*this, good->pack.number)) AddReward(good->id, *amount);
}

FileMap<WhiteboardPredefinedId, int> BankPrice::goods() const {
    FileMap<WhiteboardPredefinedId, int> all;
    // Payouts of one kind add up, and fractions are cut off: 2.9 counts as 2. A subtype that is no
    // whiteboard key is skipped.
    for (const Payout& each : payouts)
        if (const auto good = enumFromName<WhiteboardPredefinedId>(each.subtype))
            all[*good] += static_cast<int>(each.quantity);
    return all;
}

void BankPrice::SetGoldFromPayout() { gold = goods()[COINS]; }

void BankPrice::SetBackofficeIDFromPayout() {
    const auto offer = std::ranges::find(payouts, BACK_OFFICE_ID, &Payout::subtype);
    if (offer != payouts.end()) offerBackOfficeID = fmt::format("{}", offer->quantity);
}

void BankPrice::SetBackofficeIDToPayout() {
    if (const std::optional<double> number = numberFrom<double>(offerBackOfficeID))
        payouts.push_back({std::string(BACK_OFFICE_ID), *number});
}

std::string BankUtils::parsePriceID(std::string_view product) {
    // The last underscore counts, so "big_pack_4.99" gives "$4.99".
    const std::size_t last = product.rfind('_');
    if (last != product.npos) return "$" + std::string(product.substr(last + 1));
    logWarning("Bad Price Format - {}", product);
    return "---";
}
