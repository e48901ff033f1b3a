#pragma once

#include "catalogue/PieceTypes.h"
#include "player/PurchaseItem.h"
#include "player/WhiteboardPredefinedId.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

// All that differs between the boosters that players keep in stock; each has one such row.
// `README.md` beside this file says what else a new booster needs.
struct StockBooster {
    using Key = WhiteboardPredefinedId;
    std::string_view slot;         // ends the names of its objects: "ButtonAddBooster01"
    std::string_view balanceName;  // its name in the balance, which says when it is first given, and how many
    Key enabledId = Key::NONE;     // 1 once it has been given
    Key amountId = Key::NONE;      // how many the player has
    PurchaseItem purchaseItem{};   // the purchase that brings some for gold
    std::string_view buyPopup;     // offers that purchase

    // The rest is only for boosters that are chosen before a level. The others are used in it.
    bool chosenBeforeLevel = false;
    std::vector<EPieceType> pieces{};  // put on the board when the level starts
    Key infiniteID = Key::NONE;        // free minutes with it that haven't begun yet
    Key infiniteEnd = Key::NONE;       // the second in which the free minutes end
    // Counts those that a chest brings at the start of a level, with the same pieces.
    Key inChest = Key::NONE;
    std::string_view helpPopup{};   // recommends one that the player has
    std::string_view lessonName{};  // its words when it is new, in ItemsNamesAndTutorialText.json
    std::string_view lockMessage{}, infinityMessage{};

    // The path of its button's holder in the popup before a level.
    [[nodiscard]] std::string holder() const {
        return "Panel/popup/Boosters1/BoosterHolder" + std::string(slot);
    }
};
const std::vector<StockBooster>& stockBoosters();
const StockBooster& stockBooster(std::string_view slot);
const StockBooster& stockBooster(PurchaseItem item);  // the first booster, if the item is none

// Says what each row lacks, and where to mend it.
std::vector<std::string> faultsOf(std::span<const StockBooster> boosters);
