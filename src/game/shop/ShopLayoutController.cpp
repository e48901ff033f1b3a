#include "shop/ShopLayoutController.h"

#include "Engine.h"
#include "Visit.h"
#include "content/AssetManager.h"
#include "content/BalanceData.h"
#include "content/CanvasSetup.h"
#include "level/BoosterUnlocks.h"
#include "level/LevelManager.h"
#include "level/StockBooster.h"
#include "meta/PopupHolds.h"
#include "offers/SpecialOfferController.h"
#include "player/MonotonicTimer.h"
#include "shop/HappyHourPackController.h"
#include "shop/ShopManager.h"
#include "shop/ShopPages.h"
#include "text/Text.h"
#include "widgets/ClickButton.h"
#include "widgets/Countdown.h"
#include "widgets/Goods.h"
#include "widgets/LocalizationManager.h"
#include "widgets/Parts.h"

using enum WhiteboardPredefinedId;

namespace {

constexpr std::string_view folder = "Assets/Bundles/popup/Shop/BoosterPack02/";
constexpr std::string_view miniPage = "MiniScroll", extendedPage = "ExtendedScroll";

constexpr std::pair<std::string_view, std::string_view> packIconPathes[] = {
    {"bank_pack_1.99", "BeginnerPack"}, {"bank_pack_6.99", "ExplorerPack"},
    {"bank_pack_15.99", "AdventurerPack"}, {"bank_pack_31.99", "PioneerPack"},
    {"bank_pack_54.99", "HeroPack"}, {"bank_pack_99.99", "IslandLegendPack"}};
constexpr std::string_view goldIconIndeses[] = {
    "gold_0.99", "gold_4.99", "gold_9.99", "gold_19.99", "gold_39.99", "gold_79.99"};

}  // namespace

ShopLayoutController::ShopLayoutController(Heart& game, ShopManager& shop, const ShopOpening& from)
    : IPopup(game.assetManager),
      m_game(game),
      m_shopManager(shop),
      m_purchases(*game.feature<PurchaseService>()),
      m_offers(*game.feature<SpecialOfferController>()),
      m_seen(from) {
    m_bankList = balanceFrom<std::vector<BankPrice>>(
        game.assetManager.GetDynamicTextAsset("Assets/Bundles/BalanceBank.json"))
                     .value_or(std::vector<BankPrice>());
    for (BankPrice& product : m_bankList) {
        product.AddRewards();
        product.SetBackofficeIDToPayout();
    }
    m_purchases.Purchased.connect(this, &ShopLayoutController::OnPurchaseComplete);
    m_purchases.PurchaseFailed.connect(this, &ShopLayoutController::OnPurchaseFailed);
    m_purchases.InitializeNew();  // the connection may have been missing at the start
}

// ---- Pages --------------------------------------------------------------------------------------

void ShopLayoutController::Show(bool hideMetaUI) {
    if (!open("Assets/Bundles/popup/Shop/ShopV3", {{"ButtonX", [this] { close(); }}})) return;
    if (hideMetaUI) m_ui->add<MetaGameUIVisibilityController>();
    for (ShopPage* page : m_ui->getAllBelow<ShopPage>()) page->shopLayoutController = this;
    showPart(*m_ui, "Free", levelsBringCoins());
    showPage(miniPage, extendedPage);
    m_offers.shopOpened();
}

// Those of the cavern and the arena bring none.
bool ShopLayoutController::levelsBringCoins() const {
    if (m_game.Mode() == GameMode::Core) return m_game.feature<LevelManager>()->kind().paysCoins;
    return m_game.engine.scene.shared<Visit>().place.empty() && !m_game.levels.NoMoreLevels();
}

void ShopLayoutController::showPage(std::string_view page, std::string_view other) {
    m_seen.show(page == miniPage ? 1 : 2, m_game.engine.clock.real());
    showPart(*m_ui, other, false);
    showPart(*m_ui, page);
}

void ShopLayoutController::SwitchToExtended() {
    FadeOutScroll([this] {
        m_seen.m_closedAction = NewShopWindowHelper::ClosedReason::PressedMore;
        m_shopManager.OnWindowSeen(m_seen);
        showPage(extendedPage, miniPage);
    });
}

void ShopLayoutController::close() {
    if (std::exchange(m_closed, true)) return;
    FadeOutScroll([this] { m_shopManager.HideLayout(); });
}

void ShopLayoutController::FadeOutScroll(std::function<void()> then) {
    const Seconds takes = playMotions(*m_ui, "AnimationOut", SceneObject::Which::activeOnly);
    m_ui->scene()->tweens().call(takes, std::move(then), this);
}

// ---- Rows ---------------------------------------------------------------------------------------

const BankPrice* ShopLayoutController::productNamed(std::string_view id) const {
    const auto found = std::ranges::find(m_bankList, id, &BankPrice::id);
    return found == m_bankList.end() ? nullptr : &*found;
}

SceneObject* ShopLayoutController::addRow(
    std::string_view key, SceneObject& parent, const BankPrice& product, std::function<void()> buy) {
    SceneObject* const row = m_assetManager.instantiate(std::string(folder) + std::string(key), &parent);
    if (!row) return nullptr;
    m_seen.AddBOReportProduct(
        product, *row, key == "SpecialOfferPack" ? "SpecialOffer" : std::string(key), m_purchases);
    m_purchases.showPrice(*row, "BtnG/bgG/TextBankItem2", product.id, product.offerFinalPrice);
    if (auto* hour = row->get<HappyHourPackController>()) hour->SetBankProduct(product);
    if (auto* button = row->getBelow<ClickButton>()) button->OnClick.connect(*this, std::move(buy));
    return row;
}

void ShopLayoutController::addRegularPack(const BankPrice& product, SceneObject& parent) {
    SceneObject* const row =
        addRow("RegularPack", parent, product, [this, product] { buy(product, nullptr); });
    if (!row) return;
    const auto* header = std::ranges::find(
        packIconPathes, std::string_view(product.id), &std::pair<std::string_view, std::string_view>::first);
    if (SceneObject* holder = row->find("PackHolder"); holder && header != std::end(packIconPathes))
        m_assetManager.instantiate(fmt::format("{}PackesHeaders/{}", folder, header->second), holder);
    writePart(*row, "coinsHolder/TextCoin", withThousands(product.gold));
    addBoosters(product.goods(), *row);
}

void ShopLayoutController::addRegularGold(const BankPrice& product, SceneObject& parent) {
    SceneObject* const row =
        addRow("GoldRegular", parent, product, [this, product] { buy(product, nullptr); });
    if (!row) return;
    const auto* picture = std::ranges::find(goldIconIndeses, std::string_view(product.id));
    const auto place = static_cast<std::size_t>(picture - std::begin(goldIconIndeses));
    if (place < std::size(goldIconIndeses) && place < row->children().size())
        row->children()[place]->setActive(true);
    writePart(*row, "CoinsHolder/TextBankItem", withThousands(product.gold));
}

void ShopLayoutController::addSpecialOffer(const SpecialOffer& offer, SceneObject& parent) {
    const BankPrice product = PurchaseService::convertOfferToBankPrice(offer);
    SceneObject* const row =
        addRow("SpecialOfferPack", parent, product, [this, product, offer] { buy(product, &offer); });
    if (!row) return;
    m_offers.seenInShop(offer);
    const int ends = m_offers.endOf(offer);
    if (auto* time = row->getBelow<Countdown>()) time->setEnd(ends);
    m_game.clock.AddCallback(*this, std::int64_t{ends} * 1000, [price = Ref(row->getBelow<ClickButton>())] {
        if (price) price->setInteractable(false);
    });
    writePart(*row, "coinsHolder/TextCoin", withThousands(offer.coins));
    showPart(*row, "redRibbonValue", offer.multiplier > 1);
    writePart(*row, "redRibbonValue/TextT", fillText("x{0}", offer.multiplier));
    addBoosters(product.goods(), *row);
}

void ShopLayoutController::addBoosters(const Purse::Amounts& goods, const SceneObject& row) {
    const int unseen = Goods::fillRow(m_assetManager, goods, row);
    int latest = 0;  // the level from which on all boosters among the goods can be used
    for (const StockBooster& booster : stockBoosters())
        if (goods.contains(booster.amountId))
            latest = std::max(latest, m_game.feature<BoosterUnlocks>()->levelOf(booster));
    const bool mustWait = latest > m_game.whiteboard.valueOf(CURRENT_LEVEL);
    showPart(row, "Note", mustWait || unseen > 0);
    writePart(row, "Note",
        mustWait ? fillText(L::t("Boosters open by level {0}"), latest)
                 : fillText(L::t("and {0} more"), unseen));
}

// ---- Buying -------------------------------------------------------------------------------------

void ShopLayoutController::buy(const BankPrice& product, const SpecialOffer* offer) {
    if (m_closed || !m_buying.empty()) return;
    if (!m_purchases.canBuy()) return popups().ShowFlyingMessage("Buying isn't possible here.");
    if (!m_game.engine.device.online()) return popups().ShowFlyingMessage("No internet connection");
    m_buying = product.id;
    showPart(*m_ui, "ButtonLoading");
    if (offer)
        m_purchases.BuySpecialOffer(*offer);
    else
        m_purchases.BuyProduct(product);
}

void ShopLayoutController::OnPurchaseComplete(const BankPrice& product) {
    if (m_buying != product.id) return;  // this order is from an earlier run
    m_seen.m_closedAction = NewShopWindowHelper::ClosedReason::Purchased;
    AssetManager& assets = m_assetManager;
    const Purse::Amounts goods = m_purchases.takeArrived();
    m_shopManager.HideLayout();  // ends this window, too: the chest opens over what lies behind the shop
    Goods::flyFromChest(assets, goods);
}

void ShopLayoutController::OnPurchaseFailed(const StoreProduct* product, PurchaseFailureReason reason) {
    using enum PurchaseFailureReason;
    // An order that this window hasn't made is from an earlier run. That it failed isn't shown.
    if (m_buying.empty() || (product && product->id != m_buying)) return;
    m_buying.clear();
    showPart(*m_ui, "ButtonLoading", false);
    if (reason != UserCancelled && reason != PaymentDeclined)
        return popups().ShowFlyingMessage(PurchaseService::textOf(reason));
    const SceneObject* shown =
        m_question.ask(m_assetManager, "Assets/Bundles/popup/Shop/PurchaseCanceled", {{"ButtonClose"}});
    if (shown && reason == PaymentDeclined)
        writePart(*shown, "Panel/Text", L::t(PurchaseService::textOf(reason)));
}
