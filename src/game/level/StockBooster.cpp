#include "level/StockBooster.h"

#include "player/BalanceNames.h"
#include "player/Good.h"
#include "player/PurchaseManager.h"
#include "player/ids/BoosterIds.h"

#include <set>

using enum WhiteboardPredefinedId;
using EPieceType::DIAMOND_5;
using EPieceType::LINE_3_ROCKET_EITHER;
using EPieceType::RECHARGEABLE;

const std::vector<StockBooster>& stockBoosters() {
    static const std::vector<StockBooster> all = {
        {.slot = "01",
            .balanceName = BalanceNames::PREGAME_BOOSTER_TWO_SMALL_BOMBS,
            .enabledId = PREGAME_BOOSTER_TWO_SMALL_BOMBS_ENABLED,
            .amountId = PREGAME_BOOSTER_TWO_SMALL_BOMBS_COUNT,
            .purchaseItem = PurchaseItem::PREGAME_BOOSTER_TWO_SMALL_BOMBS_X3,
            .buyPopup = "Assets/Bundles/popup/UseBuyBoosters/BuyBooster2Bombs2",
            .chosenBeforeLevel = true,
            .pieces = {DIAMOND_5, DIAMOND_5},
            .infiniteID = INFINITE_BOOSTER_TWO_SMALL_BOMBS,
            .infiniteEnd = INFINITE_TWO_SMALL_BOMBS_TIMEOUT,
            .inChest = IMMIDIATE_BOOSTER_TWO_SMALL_BOMBS_COUNT,
            .helpPopup = "Assets/Bundles/popup/UseBuyBoosters/UseBoosterDoubleBomb",
            .lessonName = "Double Bombs",
            .lockMessage = "Double Bombs unlock at level 11!",
            .infinityMessage = "Start the level with a Double Bomb"},
        {.slot = "02",
            .balanceName = BalanceNames::PREGAME_BOOSTER_CHARGED_CHIBI,
            .enabledId = PREGAME_BOOSTER_CHARGED_CHIBI_ENABLED,
            .amountId = PREGAME_BOOSTER_CHARGED_CHIBI_COUNT,
            .purchaseItem = PurchaseItem::PREGAME_BOOSTER_CHARGED_CHIBI_X3,
            .buyPopup = "Assets/Bundles/popup/UseBuyBoosters/BuyBoosterChibi2",
            .chosenBeforeLevel = true,
            .pieces = {RECHARGEABLE},
            .infiniteID = INFINITE_BOOSTER_CHARGED_CHIBI,
            .infiniteEnd = INFINITE_CHARGED_CHIBI_TIMEOUT,
            .inChest = IMMIDIATE_BOOSTER_CHARGED_CHIBI_COUNT,
            .helpPopup = "Assets/Bundles/popup/UseBuyBoosters/UseBoosterChibi",
            .lessonName = "Pearl",
            .lockMessage = "Rainbow Pearls unlock at level 15!",
            .infinityMessage = "Start the level with a Rainbow Pearl"},
        {.slot = "03",
            .balanceName = BalanceNames::PREGAME_BOOSTER_CHIBI_WITH_ROCKET,
            .enabledId = PREGAME_BOOSTER_CHIBI_WITH_ROCKET_ENABLED,
            .amountId = PREGAME_BOOSTER_CHIBI_WITH_ROCKET_COUNT,
            .purchaseItem = PurchaseItem::PREGAME_BOOSTER_CHIBI_WITH_ROCKET_X3,
            .buyPopup = "Assets/Bundles/popup/UseBuyBoosters/BuyBooster3RocketChibi2",
            .chosenBeforeLevel = true,
            .pieces = {RECHARGEABLE, LINE_3_ROCKET_EITHER},
            .infiniteID = INFINITE_BOOSTER_CHIBI_WITH_ROCKET,
            .infiniteEnd = INFINITE_BOOSTER_CHIBI_WITH_ROCKET_TIMEOUT,
            .inChest = IMMIDIATE_BOOSTER_CHIBI_WITH_ROCKET_COUNT,
            .helpPopup = "Assets/Bundles/popup/UseBuyBoosters/UseBoosterRocketChibi",
            .lessonName = "Pearl and Rocket",
            .lockMessage = "Triple Rockets + Rainbow Pearls unlock at level 19!",
            .infinityMessage = "Start the level with a Triple Rocket + Rainbow Pearl "},
        {.slot = "04",
            .balanceName = BalanceNames::PICKAXE,
            .enabledId = PICKAXE_ENABLED,
            .amountId = PICKAXE_COUNT,
            .purchaseItem = PurchaseItem::PICKAXE_X3,
            .buyPopup = "Assets/Bundles/popup/UseBuyBoosters/BuyBoosterPickaxe2"},
    };
    return all;
}

const StockBooster& stockBooster(std::string_view slot) {
    return *std::ranges::find(stockBoosters(), slot, &StockBooster::slot);
}

const StockBooster& stockBooster(PurchaseItem item) {
    const auto found = std::ranges::find(stockBoosters(), item, &StockBooster::purchaseItem);
    return found == stockBoosters().end() ? stockBoosters().front() : *found;
}

std::vector<std::string> faultsOf(std::span<const StockBooster> boosters) {
    std::vector<std::string> faults;
    std::set<std::pair<std::string_view, std::string_view>> known;
    for (const StockBooster& booster : boosters) {
        const auto fault = [&](std::string_view what) {
            faults.push_back(fmt::format("booster '{}': {}", booster.slot, what));
        };
        const auto check = [&](std::string_view cell, std::string_view value, bool wanted = true) {
            if (value.empty() && wanted)
                fault(fmt::format("its row in StockBooster.cpp lacks '{}'", cell));
            else if (!value.empty() && !wanted)
                fault(fmt::format("it has '{}', and isn't 'chosenBeforeLevel'", cell));
            else if (wanted && !known.emplace(cell, value).second)
                fault(fmt::format("its '{}' is that of another", cell));
        };
        const auto name = [](StockBooster::Key id) { return id == NONE ? "" : enumName(id); };
        check("slot", booster.slot);
        check("balanceName", booster.balanceName);
        check("enabledId", name(booster.enabledId));
        check("amountId", name(booster.amountId));
        check("buyPopup", booster.buyPopup);

        const bool before = booster.chosenBeforeLevel;
        // `check` reports a value that two boosters have in common. Their pieces may be the same, so `check`
        // gets the slot in place of the pieces.
        check("pieces", booster.pieces.empty() ? "" : booster.slot, before);
        check("infiniteID", name(booster.infiniteID), before);
        check("infiniteEnd", name(booster.infiniteEnd), before);
        check("inChest", name(booster.inChest), before);
        check("helpPopup", booster.helpPopup, before);
        check("lessonName", booster.lessonName, before);
        check("lockMessage", booster.lockMessage, before);
        check("infinityMessage", booster.infinityMessage, before);

        const auto sells = [&](const PurchaseManager::Sold& sold) {
            return sold.item == booster.purchaseItem && sold.id == booster.amountId;
        };
        if (std::ranges::none_of(PurchaseManager::soldItems(), sells))
            fault("its 'purchaseItem' doesn't sell it; PurchaseManager.cpp says what each brings");
        for (const StockBooster::Key id : {booster.amountId, booster.infiniteID}) {
            if (id == NONE) continue;
            const Good& good = goodOf(id);
            if (good.id == NONE) {
                fault(fmt::format("{} has no row in Good.cpp", enumName(id)));
                continue;
            }
            for (const auto& [cell, value] : {std::pair("product", good.product), {"tally", good.tally},
                     {"picture", good.picture}, {"line", good.line}, {"flying", good.flying}})
                if (value.empty())
                    fault(fmt::format("the row of {} in Good.cpp lacks '{}'", enumName(id), cell));
        }
    }
    return faults;
}
