#pragma once

#include "player/WhiteboardPredefinedId.h"

#include <limits>
#include <span>
#include <string_view>
#include <vector>

// Everything that players are given: a row each in `Good.cpp`. Code that shows, sells or reports goods, or
// reads them from a balance sheet, takes what it needs from that row.
struct Good {
    using Key = WhiteboardPredefinedId;
    Key id = Key::NONE;             // the whiteboard's key for the player's amount
    std::string_view product = {};  // its number at the back office
    std::string_view tally = {};    // the name under which reports count its use in levels

    // Its templates: `picture` in popup/DailyBonus/boosters and in goods, `line` in
    // popup/Shop/BoosterPack02/RegularBoosters, `flying` below popup/popupElements/FlayinBoosters04.
    std::string_view picture = {}, line = {}, flying = {};
    enum class Reads { pieces, number, time, extra } reads = Reads::pieces;  // "x2", "12 500", "2h", "+2"

    // The places of its amounts in the balance.
    std::string_view column = {};   // its column in "Items List and Cost"
    std::string_view chapter = {};  // the member of `DayRewardData::DayReward` with its amount
    struct Pack {
        std::string_view number = {};  // the member of `BankPrice` with its amount
        // Its column in "Bank", counted from the product's id, and the title by which it may stand elsewhere.
        std::size_t column = 0;
        std::string_view title = {};
    } pack = {};      // what is sold for money
    int minutes = 1;  // factor for its amounts in the balance: 60 turns hours into minutes

    // Its place in lists of goods. Some orders are fixed, since players and servers know them. New
    // goods come last.
    struct Places {
        static constexpr int last = std::numeric_limits<int>::max();
        int shown = last;  // in a row of the shop
        int paid = last;   // among the payouts of a pack
        int told = last;   // in reports of a pack to the back office
    } places = {};

    [[nodiscard]] bool isPrize() const { return !picture.empty(); }  // chests may hold it
};

std::span<const Good> allGoods();
std::vector<const Good*> goodsInOrder(int Good::Places::*place);
// The row of a good. If it has none, a row with all defaults.
const Good& goodOf(WhiteboardPredefinedId id);
const Good& goodOf(std::string_view product);
