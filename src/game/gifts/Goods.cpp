#include "gifts/Goods.h"

#include "content/AssetManager.h"
#include "text/Text.h"
#include "ui/LTAnimation.h"
#include "ui/LocalizationManager.h"
#include "ui/Text.h"

using enum WhiteboardPredefinedId;

namespace {

struct Good {
    WhiteboardPredefinedId id;
    std::string_view asset;
    bool minutes = false;
};
constexpr Good goods[] = {
    {COINS, "Assets/Bundles/popup/DailyBonus/boosters/Coin"},
    {PREGAME_BOOSTER_TWO_SMALL_BOMBS_COUNT, "Assets/Bundles/popup/DailyBonus/boosters/2BombsWin"},
    {PREGAME_BOOSTER_CHARGED_CHIBI_COUNT, "Assets/Bundles/popup/DailyBonus/boosters/ChibyWin"},
    {PREGAME_BOOSTER_CHIBI_WITH_ROCKET_COUNT, "Assets/Bundles/popup/DailyBonus/boosters/ChibyMegaRocketWin"},
    {PICKAXE_COUNT, "Assets/Bundles/popup/DailyBonus/boosters/ShovalWin"},
    {INFINITIVE_LIVES, "Assets/Bundles/popup/DailyBonus/boosters/HartWin", true},
    {INFINITE_BOOSTER_SINGLE_ROCKET, "Assets/Bundles/popup/DailyBonus/boosters/InfinitySingleRoket", true},
    {INFINITE_BOOSTER_BOMB, "Assets/Bundles/popup/DailyBonus/boosters/InfinitySingleBomb", true},
    {INFINITE_BOOSTER_TRIPLE_ROCKET, "Assets/Bundles/popup/DailyBonus/boosters/InfinityLargeRocket", true},
    {INFINITE_BOOSTER_TWO_SMALL_BOMBS, "Assets/Bundles/popup/DailyBonus/boosters/InfinityDoubleBomb", true},
    {INFINITE_BOOSTER_CHARGED_CHIBI, "Assets/Bundles/popup/DailyBonus/boosters/InfinityRainbowPearl", true},
    {INFINITE_BOOSTER_CHIBI_WITH_ROCKET,
        "Assets/Bundles/popup/DailyBonus/boosters/InfinityRainbowLargeRocket", true},
};

const Good* find(WhiteboardPredefinedId id) {
    const auto* found = std::ranges::find(goods, id, &Good::id);
    return found == std::end(goods) ? nullptr : found;
}

}  // namespace

std::string_view Goods::getRewardAssetName(WhiteboardPredefinedId good) {
    const Good* found = find(good);
    return found ? found->asset : std::string_view();
}

std::string Goods::amountText(WhiteboardPredefinedId good, int amount) {
    const Good* found = find(good);
    if (good == COINS) return std::to_string(amount);
    if (!found || !found->minutes) return fillText("x{0}", amount);
    const bool hours = good == INFINITIVE_LIVES && amount >= 60;
    return hours ? fillText(L::t("{0}h"), amount / 60) : fillText(L::t("{0}m"), amount);
}

SceneObject* Goods::show(AssetManager& assets, WhiteboardPredefinedId good, int amount, SceneObject& holder) {
    const std::string_view asset = getRewardAssetName(good);
    SceneObject* const shown = asset.empty() ? nullptr : assets.instantiate(asset, &holder);
    if (Text* text = shown ? shown->getBelow<Text>() : nullptr) text->setText(amountText(good, amount));
    return shown;
}

Seconds Goods::collect(AssetManager& assets, SceneObject& popup) {
    constexpr Seconds seen = 0.5;  // the new amount
    Seconds longest = 0;
    const auto waitFor = [&longest](const LTAnimation& motion) {
        longest = std::max<Seconds>(longest, motion.delay + motion.duration);
    };
    for (LTAnimation* each : popup.getAllBelow<LTAnimation>()) {
        if (each->id != "End") continue;
        each->play();
        waitFor(*each);
    }
    const SceneObject* const coins = popup.findBelow("Coin(Clone)");
    const SceneObject* const counter = popup.findBelow("ButtonCoins");
    if (!coins || !counter) return longest + seen;
    SceneObject* const flight = assets.instantiate("Assets/Bundles/popup/CoinFlight", &popup);
    if (!flight) return longest + seen;
    flight->setPosition(coins->position());
    for (LTAnimation* coin : flight->getAllBelow<LTAnimation>()) {
        coin->target = counter->find("Icon");
        waitFor(*coin);
    }
    return longest + seen;
}
