#include "offers/OfferSale.h"

#include "Engine.h"
#include "Feature.h"
#include "content/AssetManager.h"
#include "content/CanvasSetup.h"
#include "offers/SpecialOfferController.h"
#include "purchases/PurchaseService.h"
#include "text/Text.h"
#include "widgets/ClickButton.h"
#include "widgets/Goods.h"
#include "widgets/Parts.h"

namespace {

// Shows or hides a ribbon of the offer, and sets its text.
void ribbon(const SceneObject& place, std::string_view name, bool shown, std::string text) {
    showPart(place, name, shown);
    writePart(place, name, std::move(text));
}

}  // namespace

OfferSale::OfferSale(Heart& game, bool outOfGold)
    : m_game(game),
      m_purchaseService(*game.feature<PurchaseService>()),
      m_outOfGold(outOfGold),
      m_shownAt(game.engine.clock.real()) {
    m_purchaseService.Purchased.connect(this, &OfferSale::OnPurchaseComplete);
    m_purchaseService.PurchaseFailed.connect(this, &OfferSale::OnPurchaseFailed);
}

OfferSale::~OfferSale() {
    deactivateLoading();
    tellSeen(false);
}

void OfferSale::tellSeen(bool bought) const {
    const auto* offers = m_game.feature<SpecialOfferController>();
    if (!offers || m_shown.empty()) return;
    std::vector<std::string> ids;
    for (const SpecialOffer* each : m_shown) ids.push_back(each->backOfficeID);
    offers->OnSeen({std::move(ids), m_game.engine.clock.real() - m_shownAt, bought, m_outOfGold});
}

void OfferSale::show(const SceneObject& place, const SpecialOffer& offer) {
    m_shown.push_back(&offer);
    m_purchaseService.showPrice(place, "BtnG", offer.purchaseServiceID, offer.finalPrice);
    ribbon(place, "redRibbonPr", offer.percentage >= 1,
        fmt::format("{}{}%", offer.percentage < 100 ? "+" : "", offer.percentage));
    ribbon(place, "redRibbonValue", offer.multiplier > 1, fillText("x{0}", offer.multiplier));
    writePart(place, "coinsHolder2", withThousands(offer.coins));
    Goods::fillRow(m_game.assetManager, offer.bonusItems, place);
    const SceneObject* button = place.findBelow("BtnG");
    if (auto* click = button ? button->getBelow<ClickButton>() : nullptr)
        click->OnClick.connect(*this, [this, &offer] { handleBuyClick(offer); });
}

void OfferSale::handleBuyClick(const SpecialOffer& offer) {
    if (buying() || m_thanks) return;
    if (!m_game.engine.device.online()) return m_game.popups.ShowFlyingMessage("No internet connection");
    m_loadingPopup = m_game.assetManager.instantiate("Assets/Bundles/popup/CircleLoading");
    if (m_loadingPopup) SetCanvasProperties(*m_loadingPopup);
    m_buying = offer.purchaseServiceID;
    m_purchaseService.BuySpecialOffer(offer);
}

void OfferSale::deactivateLoading() {
    m_buying.clear();
    if (m_loadingPopup) m_loadingPopup->destroy();
}

void OfferSale::OnPurchaseFailed(const StoreProduct* product, PurchaseFailureReason reason) {
    if (!buying() || (product && product->id != m_buying)) return;  // this order is from an earlier run
    deactivateLoading();
    if (reason != PurchaseFailureReason::UserCancelled)
        m_game.popups.ShowFlyingMessage(PurchaseService::textOf(reason));
}

void OfferSale::OnPurchaseComplete(const BankPrice& product) {
    constexpr Seconds thanksFor = 1.5;
    const auto offer = std::ranges::find(m_shown, product.offerBackOfficeID, &SpecialOffer::backOfficeID);
    if (offer == m_shown.end()) return;  // this order is from an earlier run
    deactivateLoading();
    tellSeen(true);
    m_thanks = true;
    m_game.engine.tweens.call(
        thanksFor, [this] { m_thanks = false; }, this);
    AssetManager& assets = m_game.assetManager;
    const Purse::Amounts goods = m_purchaseService.takeArrived();
    Bought(**offer);  // may close the popup and destroy this object, which isn't used after this line
    Goods::flyFromChest(assets, goods);
}
