/*
 * Draws goods with the help of one table, which ties an id to an icon, to a part of the flying
 * object and to whether its amount counts minutes. The table's order decides who gets the first
 * place in a row, whatever the order of the amounts. Goods that aren't in the table get no
 * picture, though amountText still writes a number for them.
 */
#include "purchases/ShopItems.h"

#include "content/AssetManager.h"
#include "content/CanvasSetup.h"
#include "text/Text.h"
#include "ui/LocalizationManager.h"
#include "ui/Text.h"

using enum WhiteboardPredefinedId;

namespace {

// In the order in which they are shown.
struct Item {
    WhiteboardPredefinedId id;
    std::string_view icon;    // below RegularBoosters/
    std::string_view flying;  // below FlayinBoosters04
    bool minutes = false;
};
constexpr Item items[] = {
    {PREGAME_BOOSTER_CHIBI_WITH_ROCKET_COUNT, "triplerocketChibi", "RocketChibi"},
    {PREGAME_BOOSTER_TWO_SMALL_BOMBS_COUNT, "bomb", "Bombs"},
    {PREGAME_BOOSTER_CHARGED_CHIBI_COUNT, "chibi", "Chibi"},
    {PICKAXE_COUNT, "pickAxe", "Pickaxe"},
    {INFINITIVE_LIVES, "InfinityLife", "Lives", true},
    {INFINITE_BOOSTER_TWO_SMALL_BOMBS, "InfinityDoubleBomb", "InfinityDoubleBomb", true},
    {INFINITE_BOOSTER_TRIPLE_ROCKET, "InfinityLargeRocket", "InfinityLargeRocket", true},
    {INFINITE_BOOSTER_CHIBI_WITH_ROCKET, "InfinityRainbowLargeRocket", "InfinityRainbowLargeRocket", true},
    {INFINITE_BOOSTER_CHARGED_CHIBI, "InfinityRainbowPearl", "InfinityRainbowPearl", true},
    {INFINITE_BOOSTER_BOMB, "InfinitySingleBomb", "InfinitySingleBomb", true},
    {INFINITE_BOOSTER_SINGLE_ROCKET, "InfinitySingleRoket", "InfinitySingleRoket", true},
    {COINS, "Gold", "Coins"},
};
const Item* find(WhiteboardPredefinedId id) {
    const auto* found = std::ranges::find(items, id, &Item::id);
    return found == std::end(items) ? nullptr : found;
}

// The places alternate between the two holders, so three goods put two into the first and one into
// the second.
constexpr std::string_view boostersPath[] = {"boosterHolder01/01", "boosterHolder02/04", "boosterHolder01/02",
    "boosterHolder02/05", "boosterHolder01/03", "boosterHolder02/06"};

}  // namespace

std::string ShopItems::grouped(int number) {
    const std::string digits = std::to_string(number);
    std::string text;
    for (std::size_t i = 0; i < digits.size(); ++i) {
        // A comma goes before a digit if the digits from there to the end are a multiple of three:
        // 12500 gets it at i = 2, as 5 - 2 = 3.
        if (i > 0 && (digits.size() - i) % 3 == 0) text += ',';
        text += digits[i];
    }
    return text;
}

std::string ShopItems::amountText(WhiteboardPredefinedId good, int amount) {
    if (good == COINS) return grouped(amount);
    const Item* item = find(good);
    if (!item || !item->minutes) return fillText("x{0}", amount);
    // Only full hours are written as hours: 120 becomes 2h, but 90 stays 90m.
    return amount % 60 == 0 ? fillText(L::t("{0}h"), amount / 60) : fillText(L::t("{0}m"), amount);
}

SceneObject* ShopItems::show(
    AssetManager& assets, WhiteboardPredefinedId good, int amount, SceneObject& holder) {
    const Item* item = find(good);
    if (!item) return nullptr;
    SceneObject* const icon = assets.instantiate(
        fmt::format("Assets/Bundles/popup/Shop/BoosterPack02/RegularBoosters/{}", item->icon), &holder);
    if (Text* text = icon ? icon->getBelow<Text>() : nullptr) text->setText(amountText(good, amount));
    return icon;
}

void ShopItems::fill(AssetManager& assets, const Purse::Amounts& goods, const SceneObject& row) {
    std::size_t used = 0;
    for (const Item& item : items) {
        const auto found = goods.find(item.id);
        if (item.id == COINS || found == goods.end()) continue;
        SceneObject* const slot = used < std::size(boostersPath) ? row.find(boostersPath[used]) : nullptr;
        // A place counts as used only once its icon exists, so after a failure the next good tries
        // the same place. When all are used, slot stays null and the remaining goods are left out.
        if (slot && show(assets, item.id, found->second, *slot)) ++used;
    }
    for (std::size_t i = used; i < std::size(boostersPath); ++i)
        if (SceneObject* slot = row.find(boostersPath[i])) slot->setActive(false);
}

void ShopItems::fly(AssetManager& assets, const Purse::Amounts& goods) {
    SceneObject* const flying = assets.instantiate("Assets/Bundles/popup/popupElements/FlayinBoosters04");
    if (!flying) return;
    SetCanvasProperties(*flying);
    for (const auto& [good, amount] : goods) {
        // An amount of zero or an unknown good switches nothing on.
        const Item* item = amount != 0 ? find(good) : nullptr;
        if (SceneObject* each = item ? flying->findBelow(item->flying) : nullptr) each->setActive(true);
    }
}
