#pragma once

#include "catalogue/PieceTypes.h"
#include "player/PurchaseItem.h"
#include "player/WhiteboardPredefinedId.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

// All that differs between the boosters that players keep in stock; each has one such row. `README.md` beside
// this file says what else a new booster needs.
struct StockBooster {
    using Key = WhiteboardPredefinedId;
    std::string_view slot;         // the end of its objects' names: "01" in "ButtonAddBooster01"
    std::string_view balanceName;  // its name in the balance, which says when it is first given, and how many
    Key enabledId = Key::NONE;     // 1 once it has been given
    Key amountId = Key::NONE;      // how many the player has
    PurchaseItem purchaseItem{};   // the purchase that brings some for gold
    std::string_view buyPopup;     // offers that purchase

    // All that follows is only for boosters that are chosen before a level. Other boosters are used during
    // the level.
    bool chosenBeforeLevel = false;
    std::vector<EPieceType> pieces{};  // put on the board when the level starts
    Key infiniteID = Key::NONE;        // free minutes with it that haven't begun yet
    Key infiniteEnd = Key::NONE;       // the second in which the free minutes end
    // The entry of a chest that brings this booster's pieces at the start of a level.
    Key inChest = Key::NONE;
    std::string_view helpPopup{};   // a popup that recommends this booster when the player has one
    std::string_view lessonName{};  // the entry that introduces it in ItemsNamesAndTutorialText.json
    std::string_view lockMessage{}, infinityMessage{};

    // The path of its button's holder in the popup before a level.
    [[nodiscard]] std::string holder() const {
        return "Panel/popup/Boosters1/BoosterHolder" + std::string(slot);
    }
};
const std::vector<StockBooster>& stockBoosters();
const StockBooster& stockBooster(std::string_view slot);
const StockBooster& stockBooster(PurchaseItem item);  // the first booster, if the item isn't a booster

// Says what each row lacks, and where to mend it.
std::vector<std::string> faultsOf(std::span<const StockBooster> boosters);
