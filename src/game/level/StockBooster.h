#pragma once

#include "catalogue/PieceTypes.h"
#include "player/PurchaseItem.h"
#include "player/WhiteboardPredefinedId.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

// All that differs between the boosters that players keep in stock. Others ask this row; `README.md` beside it says what else a new one
// needs.
struct StockBooster {
    using Key = WhiteboardPredefinedId;
    std::string_view slot;         // ends the names of its objects: "ButtonAddBooster01"
    std::string_view balanceName;  // by which the balance says when it is first given, and how many
    Key enabledId = Key::NONE;     // 1 from then on
    Key amountId = Key::NONE;      // how many the player has
    PurchaseItem purchaseItem{};   // some of them for gold
    std::string_view buyPopup;     // sells these

    // Only for those that are chosen before a level. The others are used in it.
    bool chosenBeforeLevel = false;
    std::vector<EPieceType> pieces{};  // put on the board when the level starts
    Key infiniteID = Key::NONE;        // minutes in which each level has them for nothing, before they begin
    Key infiniteEnd = Key::NONE;       // the second in which those that run are over
    Key inChest = Key::NONE;           // a chest at the start of a level has the same pieces
    std::string_view helpPopup{};      // recommends one that the player has
    std::string_view lessonName{};     // its words when it is new, in ItemsNamesAndTutorialText.json
    std::string_view lockMessage{}, infinityMessage{};

    // In the popup before a level.
    [[nodiscard]] std::string holder() const {
        return "Panel/popup/Boosters1/BoosterHolder" + std::string(slot);
    }
};
const std::vector<StockBooster>& stockBoosters();
const StockBooster& stockBooster(std::string_view slot);
const StockBooster& stockBooster(PurchaseItem item);  // the first one for what is no booster

// What each lacks, named with its cure.
std::vector<std::string> faultsOf(std::span<const StockBooster> boosters);
