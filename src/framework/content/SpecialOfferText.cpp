/*
 * Reads special offers from JSON and judges single offers. offersFrom() reads the outer document
 * first and then converts each offer by itself through readValue(), so a bad offer is logged and
 * skipped, while a broken document gives nullopt. offerFault() isn't part of the reading: whoever
 * wants unsellable offers kept out has to call it.
 */
#include "content/SpecialOfferText.h"

#include "content/BalanceData.h"

namespace {

// Lists the second names of the members. It adds no data of its own, so nothing is lost when it is
// assigned to a plain SpecialOffer.
struct Made : SpecialOffer {
    static constexpr auto record() {
        using S = SpecialOffer;
        return fields(field(&S::purchaseServiceID, "_purchaseServiceID"), field(&S::Offertype, "_type"),
            field(&S::name, "_name"), field(&S::backOfficeID, "_backOfficeID"),
            field(&S::segmentDesc, "_segmentDesc"), field(&S::finalPrice, "_finalPrice"),
            field(&S::discount, "_discount"), field(&S::coins, "_coins"), field(&S::platform, "_platform"),
            field(&S::offerUI, "_offerUI"), field(&S::buttonUI, "_buttonUI"),
            field(&S::multiplier, "_multiplier"), field(&S::percentage, "_percentage"),
            field(&S::type_extra, "_extraType"), field(&S::buy_times, "_times"));
    }
};

// The live event of a kind of offer, by its number in the schedule.
int eventOf(SpecialOffer::OfferType kind) {
    constexpr int segmented = 3, global = 4, undefined = 16;
    using enum SpecialOffer::OfferType;
    // PERSONAL gives 3 and DOUBLE_OFFER 4, while CONVERSION falls through to 16.
    if (kind == SEGMENTED || kind == PERSONAL) return segmented;
    return kind == GLOBAL || kind == DOUBLE_OFFER ? global : undefined;
}

// A type of its own, so that reading it leads to the readValue() below and not to the plain
// reading of a SpecialOffer.
struct Written {
    SpecialOffer offer;
};

// Reads an offer. Some members have a second name, such as "_type". The second names are read first, so a
// value under the member's own name wins.
void readValue(const RecordReader& reader, const Json& json, Written& written) {
    Made made;
    reader.readRecord(json, made);
    // Set between the two readings, so that an eventType in the JSON replaces the derived number.
    made.eventType = eventOf(made.Offertype);
    written.offer = std::move(made);
    reader.readRecord(json, written.offer);
}

struct Document {
    // Left as raw JSON, so that a fault inside one offer can't fail the whole document.
    std::vector<Json> SpecialOffers;
    RECORD(Document, SpecialOffers)
};

}  // namespace

std::optional<SpecialOffersBallanceData> offersFrom(std::string_view text) {
    constexpr RecordStyle written{.anyCase = true};
    SpecialOffersBallanceData offers;
    const auto add = [&](const Json& each) {
        try {
            offers.SpecialOffers.push_back(recordFrom<Written>(each, "offers", written).offer);
        } catch (const DataError& error) {
            logInfo("{}: {}", error.what(), each.dump());
        }
    };
    try {
        // The loop's reference to the member keeps the temporary Document alive until the last
        // offer.
        for (const Json& each : readRecord<Document>(text, "offers", written).SpecialOffers) add(each);
        return offers;
    } catch (const DataError& error) {
        logError("Failed to load manifest from text:{}, message:{}", text, error.what());
        return std::nullopt;
    }
}

std::string offerFault(const SpecialOffer& offer, const std::function<bool(std::string_view key)>& has) {
    const auto isNothing = [](const auto& good) { return good.second < 1; };
    if (offer.purchaseServiceID.empty()) return "has no product of the store";
    if (offer.backOfficeID.empty()) return "has no back-office id";
    // Put as a negation so that NaN is refused too.
    if (!(offer.finalPrice > 0)) return "costs nothing";
    // One bonus item with a count of 0 is enough for a fault, even beside 100 coins.
    if (offer.coins < 0 || std::ranges::any_of(offer.bonusItems, isNothing)) return "gives less than nothing";
    if (offer.coins == 0 && offer.bonusItems.empty()) return "gives nothing";
    // An offer that names no template passes; only a named one has to exist.
    if (!offer.offerUI.empty() && !has(offer.offerUI))
        return "is shown by a missing template, " + offer.offerUI;
    return {};
}
