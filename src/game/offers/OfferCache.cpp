#include "offers/OfferCache.h"

#include "base/Log.h"
#include "content/BalanceData.h"
#include "player/BackOffice.h"

namespace {

std::string endKey(const SpecialOffer& offer) { return fmt::format("P{}Uncache", offer.backOfficeID); }

}  // namespace

bool OfferCache::soldOut(const SpecialOffer& offer) const {
    return m_player.valueOf(Utils::WBBackOfficeIdPurchased(offer.backOfficeID)) >= offer.buy_times;
}

int OfferCache::endOf(const SpecialOffer& offer) const { return m_player.valueOf(endKey(offer)); }

std::vector<SpecialOffer> OfferCache::verify(const std::vector<Listed>& listed, int now) {
    const std::optional<std::string> text = readTextFile(m_file);
    std::vector<SpecialOffer> kept =
        text ? balanceFrom<std::vector<SpecialOffer>>(*text).value_or(std::vector<SpecialOffer>())
             : std::vector<SpecialOffer>();
    const std::vector<SpecialOffer> before = kept;
    // Offers with the same name belong together: a sold-out one stays until all of them are sold out.
    std::erase_if(kept, [&](const SpecialOffer& offer) {
        const bool gone = endOf(offer) <= now || std::ranges::all_of(before, [&](const SpecialOffer& each) {
            return each.name != offer.name || soldOut(each);
        });
        if (gone) m_player.RemoveData(endKey(offer));
        return gone;
    });
    const std::vector<SpecialOffer> known = kept;
    for (const auto& [offer, ends] : listed) {
        if (std::ranges::find(known, offer->name, &SpecialOffer::name) != known.end()) {
            // If the noted end is later than the listed one, the clock ran ahead when it was noted.
            if (endOf(*offer) > ends) m_player.SetKeyValue(endKey(*offer), ends);
            continue;
        }
        m_player.SetKeyValue(endKey(*offer), ends);
        kept.push_back(*offer);
    }
    if (std::string changed = writeRecord(kept); changed != text) replaceFile(m_file, changed);
    return kept;
}

void OfferCache::ClearCache() const { replaceFile(m_file, std::string("[]")); }
