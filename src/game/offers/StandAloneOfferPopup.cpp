#include "offers/StandAloneOfferPopup.h"

#include "Engine.h"
#include "Feature.h"
#include "content/AssetManager.h"
#include "content/CanvasSetup.h"
#include "offers/OfferRules.h"
#include "player/MonotonicTimer.h"
#include "player/Utils.h"
#include "shop/PurchaseService.h"
#include "shop/ShopItems.h"
#include "text/Text.h"
#include "ui/ClickButton.h"
#include "ui/LivesDisplay.h"
#include "ui/LocalizationManager.h"
#include "ui/Text.h"

namespace {

constexpr Seconds thanksFor = 1.5, closesAfter = 3.5;
constexpr const char* slots[] = {"bg01", "bg02"};

void write(const SceneObject& slot, std::string_view name, std::string text) {
    const SceneObject* found = slot.findBelow(name);
    if (Text* shown = found ? found->getBelow<Text>() : nullptr) shown->setText(std::move(text));
}
// A ribbon is there when it has something to say.
void ribbon(const SceneObject& slot, std::string_view name, bool shown, std::string text) {
    if (SceneObject* found = slot.findBelow(name)) found->setActive(shown);
    write(slot, name, std::move(text));
}

}  // namespace

StandAloneOfferPopup::StandAloneOfferPopup(Heart& game, std::vector<SpecialOffer> offers, int ends)
    : IPopup(game.assetManager),
      m_game(game),
      m_purchaseService(*game.feature<PurchaseService>()),
      m_activeSpecialOffers(std::move(offers)),
      m_ends(ends) {
    m_purchaseService.Purchased.connect(this, &StandAloneOfferPopup::OnPurchaseComplete);
    m_purchaseService.PurchaseFailed.connect(
        *this, [this](const StoreProduct*, PurchaseFailureReason) { deactivateLoading(); });
}

void StandAloneOfferPopup::Show() {
    const SpecialOffer& first = m_activeSpecialOffers.front();
    if (!open(first.offerUI, {{"ButtonClose", [this] { close(); }}})) return;
    for (std::size_t i = 0; i < std::min(std::size(slots), m_activeSpecialOffers.size()); ++i)
        if (SceneObject* slot = m_ui->findBelow(slots[i])) setOfferUI(*slot, m_activeSpecialOffers[i]);
    if (first.segment.blockedByQuestId > 0) setPersonalUI(first);
    if (auto* time = m_ui->getBelow<Countdown>()) {
        time->setEnd(m_ends);
        time->OnFinish.connect(*this, [this] {
            if (!m_loadingPopup) close();
        });
    }
    updateBuyTimes();
    m_game.SaveWhiteboardData();
}

// ---- What is to be had -------------------------------------------------------------------------------------------

void StandAloneOfferPopup::setOfferUI(SceneObject& slot, const SpecialOffer& offer) {
    const WhiteboardEntry shown = m_game.whiteboard.GetData(OfferRules::WBOfferShown(offer.backOfficeID));
    if (shown->Value() < 1) shown->SetValue(1);
    write(slot, "BtnG",
        m_purchaseService.GetLocalisedProduct(
            offer.purchaseServiceID, fmt::format("{:.2f}", offer.finalPrice)));
    ribbon(slot, "redRibbonPr", offer.percentage >= 1,
        fmt::format("{}{}%", offer.percentage < 100 ? "+" : "", offer.percentage));
    ribbon(slot, "redRibbonValue", offer.multiplier > 1, fillText("x{0}", offer.multiplier));
    write(slot, "coinsHolder2", ShopItems::grouped(offer.coins));
    ShopItems::fill(m_assetManager, offer.bonusItems, slot);
    if (offer.Offertype == SpecialOffer::OfferType::DOUBLE_OFFER && timesBought(offer) >= offer.buy_times)
        slot.setActive(false);
    const SceneObject* button = slot.findBelow("BtnG");
    if (auto* click = button ? button->getBelow<ClickButton>() : nullptr)
        click->OnClick.connect(*this, [this, &offer] { handleBuyClick(offer); });
}

void StandAloneOfferPopup::setPersonalUI(const SpecialOffer& offer) {
    setText("TextClubTitle", L::t(offer.segment.title));
    const std::string picture = fmt::format(
        "Assets/Bundles/popup/specialOffer/AreamarkV/{}", offer.segment.blockedByQuestId / 100000);
    if (SceneObject* holder = m_ui->findBelow("ImageBgHolder")) m_assetManager.instantiate(picture, holder);
}

int StandAloneOfferPopup::timesBought(const SpecialOffer& offer) const {
    return m_game.whiteboard.valueOf(Utils::WBBackOfficeIdPurchased(offer.backOfficeID));
}

// How often all of it may be bought is said where that is more than once.
void StandAloneOfferPopup::updateBuyTimes() {
    int times = 0, used = 0;
    for (const SpecialOffer& offer : m_activeSpecialOffers) {
        times += offer.buy_times;
        used += timesBought(offer);
    }
    SceneObject* const limit = m_ui->findBelow("PurchaseText");
    if (!limit) return;
    limit->setActive(times / static_cast<int>(m_activeSpecialOffers.size()) >= 2);
    setText("PurchaseText", fmt::format("{} {} / {}", L::t("Purchase limit:"), used, times));
}

// ---- Buying ------------------------------------------------------------------------------------------------------

void StandAloneOfferPopup::handleBuyClick(const SpecialOffer& offer) {
    if (m_loadingPopup || m_thanks) return;
    if (!m_game.engine.device.online()) return popups().ShowFlyingMessage("No internet connection");
    m_loadingPopup = m_assetManager.instantiate("Assets/Bundles/popup/CircleLoading");
    if (m_loadingPopup) SetCanvasProperties(*m_loadingPopup);
    m_purchaseService.BuySpecialOffer(offer);
}

void StandAloneOfferPopup::deactivateLoading() {
    if (m_loadingPopup) m_loadingPopup->destroy();
}

void StandAloneOfferPopup::OnPurchaseComplete(const BankPrice& product) {
    const auto offer =
        std::ranges::find(m_activeSpecialOffers, product.offerBackOfficeID, &SpecialOffer::backOfficeID);
    if (offer == m_activeSpecialOffers.end()) return;  // one of an earlier run
    deactivateLoading();
    ShopItems::fly(m_assetManager, product.goods());
    updateBuyTimes();
    updateSecondPopupTimer();
    Tweens& tweens = m_game.engine.tweens;
    m_thanks = true;
    tweens.call(
        thanksFor, [this] { m_thanks = false; }, this);
    if (timesBought(*offer) < offer->buy_times) return;
    tweens.call(
        closesAfter,
        [this, place = static_cast<std::size_t>(offer - m_activeSpecialOffers.begin())] {
            if (SceneObject* slot = place < std::size(slots) ? m_ui->findBelow(slots[place]) : nullptr)
                slot->setActive(false);
            if (std::ranges::all_of(m_activeSpecialOffers,
                    [this](const SpecialOffer& each) { return timesBought(each) >= each.buy_times; }))
                close();
        },
        this);
}

// What can be bought again shows itself once more, half-way to its end.
void StandAloneOfferPopup::updateSecondPopupTimer() const {
    int times = 0, used = 0;
    for (const SpecialOffer& offer : m_activeSpecialOffers)
        times += offer.buy_times, used += timesBought(offer);
    const int now = m_game.clock.getTotalSecondsNow();
    for (const SpecialOffer& offer : m_activeSpecialOffers)
        m_game.whiteboard.SetKeyValue(OfferRules::WBOfferShown(offer.backOfficeID),
            times > 1 && used == 1 ? now + (m_ends - now) / 2 : 1);
    m_game.SaveWhiteboardData();
}

void StandAloneOfferPopup::close() {
    if (!m_thanks) OnResult({StandAloneOfferResultEventArg::Action::Close});
}
