#include "offers/StandAloneOfferPopup.h"

#include "Engine.h"
#include "Feature.h"
#include "content/AssetManager.h"
#include "offers/OfferRules.h"
#include "player/BackOffice.h"
#include "player/MonotonicTimer.h"
#include "popups/OpenQuestion.h"
#include "widgets/Countdown.h"
#include "widgets/LocalizationManager.h"
#include "widgets/Parts.h"

namespace {

constexpr const char* slots[] = {"bg01", "bg02"};
constexpr int firstAreaWithOffer = 3;
constexpr std::string_view islandAreas[] = {"Island01Area03", "Island01Area04", "Island01Area05",
    "Island02Area06", "Island02Area07", "Island02Area08", "Island03Area09", "Island03Area10",
    "Island03Area11", "Island04Area12", "Island04Area13"};

}  // namespace

StandAloneOfferPopup::StandAloneOfferPopup(Heart& game, std::vector<SpecialOffer> offers, int ends)
    : IPopup(game.assetManager), m_game(game), m_activeSpecialOffers(std::move(offers)), m_ends(ends) {
    m_sale.Bought.connect(this, &StandAloneOfferPopup::bought);
}

void StandAloneOfferPopup::Show() {
    const SpecialOffer& first = m_activeSpecialOffers.front();
    if (!open(first.offerUI, {{"ButtonClose", [this] { close(); }}})) return;
    const int now = m_game.clock.getTotalSecondsNow();
    for (std::size_t i = 0; i < std::min(std::size(slots), m_activeSpecialOffers.size()); ++i) {
        const SpecialOffer& offer = m_activeSpecialOffers[i];
        SceneObject* const slot = m_ui->findBelow(slots[i]);
        if (!slot) continue;
        m_sale.show(*slot, offer);
        const WhiteboardEntry shown = m_game.whiteboard.GetData(OfferRules::WBOfferShown(offer.backOfficeID));
        // A time in the future is kept: the offer is to be shown again then.
        if (shown->Value() < now) shown->SetValue(1);
    }
    if (first.segment.blockedByQuestId > 0) setPersonalUI(first);
    if (auto* time = m_ui->getBelow<Countdown>()) time->setEnd(m_ends);
    const auto onSale = [this] {
        return m_sale.buying() || m_sale.thanks() || m_game.clock.getTotalSecondsNow() <= m_ends;
    };
    OpenQuestion::on(*m_ui, onSale, [this] { close(); });
    showWhatIsLeft();
    updateBuyTimes();
    m_game.SaveWhiteboardData();
}

// ---- What is to be had --------------------------------------------------------------------------

void StandAloneOfferPopup::setPersonalUI(const SpecialOffer& offer) {
    setText("TextClubTitle", L::t(offer.segment.title));
    const auto area = static_cast<std::size_t>(offer.segment.blockedByQuestId / 100000 - firstAreaWithOffer);
    SceneObject* const holder = m_ui->findBelow("ImageBgHolder");
    if (holder && area < std::size(islandAreas))
        m_assetManager.instantiate(
            fmt::format("Assets/Bundles/popup/specialOffer/AreamarkV/{}", islandAreas[area]), holder);
}

int StandAloneOfferPopup::timesBought(const SpecialOffer& offer) const {
    return m_game.whiteboard.valueOf(Utils::WBBackOfficeIdPurchased(offer.backOfficeID));
}

// Hides what is sold out. Returns whether anything is left.
bool StandAloneOfferPopup::showWhatIsLeft() const {
    bool any = false;
    for (std::size_t i = 0; i < std::min(std::size(slots), m_activeSpecialOffers.size()); ++i) {
        const SpecialOffer& offer = m_activeSpecialOffers[i];
        const bool left = timesBought(offer) < offer.buy_times;
        showPart(*m_ui, slots[i], left);
        any |= left;
    }
    return any;
}

// Says how often the offers may be bought, if that is more than once.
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

// ---- Buying -------------------------------------------------------------------------------------

void StandAloneOfferPopup::bought() {
    updateBuyTimes();
    updateSecondPopupTimer();
    if (!showWhatIsLeft()) OnResult({StandAloneOfferResultEventArg::Action::Close});
}

// An offer that can be bought again shows itself once more, half-way to its end.
void StandAloneOfferPopup::updateSecondPopupTimer() const {
    int times = 0, used = 0;
    for (const SpecialOffer& offer : m_activeSpecialOffers) {
        times += offer.buy_times;
        used += timesBought(offer);
    }
    const int now = m_game.clock.getTotalSecondsNow();
    for (const SpecialOffer& offer : m_activeSpecialOffers)
        m_game.whiteboard.SetKeyValue(OfferRules::WBOfferShown(offer.backOfficeID),
            times > 1 && used == 1 ? now + (m_ends - now) / 2 : 1);
    m_game.SaveWhiteboardData();
}

void StandAloneOfferPopup::close() {
    if (!m_sale.thanks()) OnResult({StandAloneOfferResultEventArg::Action::Close});
}
