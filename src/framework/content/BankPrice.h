#pragma once

#include "data/FileMap.h"
#include "data/Record.h"
#include "player/WhiteboardPredefinedId.h"

// A product of the shop that is sold for money: an in-app purchase.
struct BankPrice {
    static constexpr std::string_view BACK_OFFICE_ID = "offerBackOfficeID";

    // A part of a product: an amount of one kind of goods, named by its whiteboard key.
    struct Payout {
        std::string subtype;
        double quantity = 0;
        RECORD(Payout, subtype, quantity)
    };

    BankPrice() = default;
    BankPrice(std::string product, std::string_view goldText);  // `goldText` is like "1,200 coins"

    void AddReward(WhiteboardPredefinedId key, int amount);  // does nothing for an amount below 1
    void AddRewards();                                       // adds all goods of the product to `payouts`
    [[nodiscard]] FileMap<WhiteboardPredefinedId, int> goods() const;  // what the payouts give
    void SetGoldFromPayout();
    void SetBackofficeIDFromPayout();
    void SetBackofficeIDToPayout();
    // The name under which reports tell of it: its offer, or the product if it is a plain pack.
    [[nodiscard]] const std::string& reportedId() const {
        return offerBackOfficeID.empty() ? id : offerBackOfficeID;
    }

    std::string id, lable, offerBackOfficeID, offerSegmentDesc;
    int offerType = 0;
    float offerFinalPrice = 0;
    int gold = 0;
    int goldBonus = 0;
    bool happyHourPurchase = false;
    int mega_rocket_and_chibi = 0, double_bomb = 0, chibi = 0, pick = 0;
    int lives = 0;  // minutes of endless lives; the boosters below are minutes, too
    int infinite_single_rocket = 0, infinite_single_bomb = 0, infinite_double_bomb = 0,
        infinite_large_rocket = 0, infinite_large_rocket_rainbow = 0, infinite_rainbow_pearl = 0;
    std::vector<Payout> payouts;

    RECORD(BankPrice, id, lable, offerBackOfficeID, offerSegmentDesc, offerType, offerFinalPrice, gold,
        goldBonus, happyHourPurchase, mega_rocket_and_chibi, double_bomb, chibi, pick, lives,
        infinite_single_rocket, infinite_single_bomb, infinite_double_bomb, infinite_large_rocket,
        infinite_large_rocket_rainbow, infinite_rainbow_pearl, payouts)
};

namespace BankUtils {
// The price in a product's name: "gold_4.99" costs "$4.99". "---" when it has none.
std::string parsePriceID(std::string_view product);
}  // namespace BankUtils
