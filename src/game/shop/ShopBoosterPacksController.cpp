#include "shop/ShopBoosterPacksController.h"

#include "Engine.h"
#include "Feature.h"
#include "content/AssetManager.h"
#include "content/BalanceData.h"
#include "events/GameEventsManager.h"
#include "player/MonotonicTimer.h"
#include "player/Reasons.h"
#include "player/ids/ShopIds.h"
#include "ui/ScrollView.h"
#include "widgets/ClickButton.h"
#include "widgets/Countdown.h"
#include "widgets/Goods.h"
#include "widgets/Parts.h"

#include <numeric>
#include <random>

using enum WhiteboardPredefinedId;

namespace {

constexpr const char* nextPacks = "BOOSTER_SECTION_TIME";  // key of the time when new packs are drawn
constexpr std::string_view freeBooster = "Assets/Bundles/popup/Shop/BoostersPacks/freeBooster",
                           CoinBooster = "Assets/Bundles/popup/Shop/BoostersPacks/singleCoinBooster";
constexpr int NEG_OFFSET = 10000;  // subtracted from a pack's number once the pack is taken

}  // namespace

void ShopBoosterPacksController::start() {
    m_game = Heart::of(scene());
    if (!m_game) return;  // there is no game when only the template is shown
    AssetManager& assets = m_game->assetManager;
    m_gates = balanceFrom<FileMap<std::string, int>>(
        assets.GetDynamicTextAsset("Assets/Bundles/BoosterLevelData.json"))
                  .value_or(FileMap<std::string, int>());
    m_boosterData = m_game->feature<GameEventsManager>()->balance().boosterPacksData;
    if (!reached("Boosters packs") || m_boosterData.BoosterPacks.size() < 3) return object().setActive(false);
    showPacks();
}

bool ShopBoosterPacksController::reached(std::string_view gate) const {
    const auto level = m_gates.find(gate);
    return level != m_gates.end() && m_game->whiteboard.valueOf(CURRENT_LEVEL) >= level->second;
}

// While somebody looks at one of the packs, they all stay, even if a new day begins.
void ShopBoosterPacksController::frame() {
    if (m_game && !m_confirm.isOpen() && m_game->clock.dayIsOver(m_game->whiteboard.valueOf(nextPacks)))
        showPacks();
}

// ---- What there is today ------------------------------------------------------------------------

// A free pack comes after two days, then after five, then after two again. One that fell due in the
// player's absence comes on the day after his return.
void ShopBoosterPacksController::newRandom(int now) {
    Whiteboard& player = m_game->whiteboard;
    std::minstd_rand chance(static_cast<unsigned>(m_game->clock.GetCurrentDateTime()));
    std::vector<int> drawn(m_boosterData.BoosterPacks.size());
    std::iota(drawn.begin(), drawn.end(), 0);
    std::ranges::shuffle(drawn, chance);
    std::sort(drawn.begin(), drawn.begin() + 3);
    const WhiteboardPredefinedId keys[] = {BOOSTER_PACK_1_INDEX, BOOSTER_PACK_2_INDEX, BOOSTER_PACK_3_INDEX};
    for (std::size_t i = 0; i < std::size(keys); ++i) player.GetData(keys[i])->SetValue(drawn[i]);
    player.RemoveData(keyOf(FREE_BOOSTER_INDEX));
    constexpr int day = 86400;
    const int midnight = m_game->clock.midnight(), last = player.valueOf(nextPacks);
    const int ended = last > 0 && last <= now ? last : midnight - day;
    const WhiteboardEntry nextPresent = player.GetData(FIRST_FREE_BOOSTER_PACK);
    nextPresent->SetValue(std::min(nextPresent->Value(), ended + 5 * day));
    if (reached("Free Packs") && !m_boosterData.FreePacks.empty() &&
        nextPresent->Value() <= ended + day / 2) {  // half a day more, since summer time may begin or end
        const int gap = player.valueOf(FREE_BOOSTER_CYCLE) == 2 ? 5 : 2, next = ended + gap * day;
        player.GetData(FREE_BOOSTER_CYCLE)->SetValue(gap);
        nextPresent->SetValue(next < now ? midnight : next);
        player.GetData(FREE_BOOSTER_INDEX)
            ->SetValue(static_cast<int>(chance() % m_boosterData.FreePacks.size()));
    }
    player.SetKeyValue(nextPacks, midnight);
    m_game->SaveWhiteboardData();
}

void ShopBoosterPacksController::showPacks() {
    const Whiteboard& player = m_game->whiteboard;
    if (m_game->clock.dayIsOver(player.valueOf(nextPacks))) newRandom(m_game->clock.getTotalSecondsNow());
    if (auto* time = object().getBelow<Countdown>())
        time->setEnd(m_game->clock.dayEnds(player.valueOf(nextPacks)));
    SceneObject* const holder = object().findBelow("holder");
    if (!holder) return;
    while (!holder->children().empty()) holder->children().front()->destroy();
    const bool present = player.HaveData(FREE_BOOSTER_INDEX);
    if (present) addPack(FREE_BOOSTER_INDEX, *holder);
    addPack(BOOSTER_PACK_1_INDEX, *holder);
    addPack(BOOSTER_PACK_2_INDEX, *holder);
    if (!present) addPack(BOOSTER_PACK_3_INDEX, *holder);
}

// ---- A pack -------------------------------------------------------------------------------------

ShopBoosterPacksController::Pack ShopBoosterPacksController::packOf(WhiteboardPredefinedId key) const {
    const int value = m_game->whiteboard.valueOf(key);
    const auto place = static_cast<std::size_t>(value < 0 ? value + NEG_OFFSET : value);
    const auto& [sold, presents] = std::tie(m_boosterData.BoosterPacks, m_boosterData.FreePacks);
    if (key == FREE_BOOSTER_INDEX)
        return {place < presents.size() ? &presents[place].Boosters : nullptr, 0, value < 0};
    return place < sold.size() ? Pack{&sold[place].Boosters, sold[place].Cost, value < 0}
                               : Pack{.taken = true};
}

void ShopBoosterPacksController::addPack(WhiteboardPredefinedId key, SceneObject& holder) {
    const Pack pack = packOf(key);
    SceneObject* const row =
        m_game->assetManager.instantiate(pack.cost == 0 ? freeBooster : CoinBooster, &holder);
    if (!row) return;
    SceneObject* const goods = row->find("bg");
    if (goods && pack.chest)
        Goods::show(m_game->assetManager, pack.chest->rewards, *goods, Goods::Look::line);
    row->need("Taken").setActive(pack.taken);
    if (pack.taken)
        row->need<ClickButton>().OnClick.connect(*this, [this, key] {
            m_game->popups.ShowFlyingMessage(
                key == FREE_BOOSTER_INDEX ? "Already collected" : "Already purchased");
        });
    SceneObject& button = row->need("ButtonRefill");
    button.setActive(!pack.taken);
    writePart(button, "TextAmount", std::to_string(pack.cost));
    button.need<ClickButton>().OnClick.connect(*this, [this, key] { handleBoosterBuyClicked(key); });
}

// Asks before coins are spent, in case the player has pressed by accident.
void ShopBoosterPacksController::handleBoosterBuyClicked(WhiteboardPredefinedId key) {
    const Pack pack = packOf(key);
    if (pack.taken || !pack.chest) return;
    if (pack.cost == 0) return take(key);
    const SceneObject* shown = m_confirm.ask(m_game->assetManager, "Assets/Bundles/popup/Shop/ConfirmPayment",
        {{"ButtonCancel", [this, key] { take(key); }}, {"ButtonClose"}});
    if (!shown) return;
    Goods::show(m_game->assetManager, pack.chest->rewards, shown->need("BoosterPacks"), Goods::Look::line);
    writePart(*shown, "TextCounter", std::to_string(pack.cost));
}

void ShopBoosterPacksController::sendToGold() {
    constexpr Seconds over = 0.6;
    m_game->popups.ShowFlyingMessage("You're out of gold. Visit the shop to get more.");
    auto* const range = object().getAbove<ScrollView>();
    if (const SceneObject* gold = range ? range->object().findBelow("Golds1") : nullptr)
        range->scrollTo(*gold, over);
}

void ShopBoosterPacksController::take(WhiteboardPredefinedId key) {
    const Pack pack = packOf(key);
    Purse::Amounts moved = pack.chest->rewards;
    {
        const OneSave together(m_game->purse);
        moved[COINS] -= pack.cost;
        if (!m_game->purse.move(moved, {.why = pack.cost == 0 ? Reasons::freePack : Reasons::boosterPack,
                                           .package = pack.chest->offerBackofficeId,
                                           .price = pack.cost}))
            return sendToGold();
        m_game->whiteboard.GetData(key)->add(-NEG_OFFSET);
    }
    Goods::fly(m_game->assetManager, pack.chest->rewards);
    showPacks();
}
