#include "content/SpecialOfferText.h"

#include "content/BalanceData.h"

namespace {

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
    if (kind == SEGMENTED || kind == PERSONAL) return segmented;
    return kind == GLOBAL || kind == DOUBLE_OFFER ? global : undefined;
}

struct Written {
    SpecialOffer offer;
};

// First what it is made from; then what is named like a member holds.
void readValue(const RecordReader& reader, const Json& json, Written& written) {
    Made made;
    reader.readRecord(json, made);
    made.eventType = eventOf(made.Offertype);
    written.offer = std::move(made);
    reader.readRecord(json, written.offer);
}

struct Document {
    std::vector<Written> SpecialOffers;
    RECORD(Document, SpecialOffers)
};

}  // namespace

std::optional<SpecialOffersBallanceData> offersFrom(std::string_view text) {
    try {
        SpecialOffersBallanceData offers;
        for (Written& each : readRecord<Document>(text, "offers", {.anyCase = true}).SpecialOffers)
            offers.SpecialOffers.push_back(std::move(each.offer));
        return offers;
    } catch (const DataError& error) {
        logError("Failed to load manifest from text:{}, message:{}", text, error.what());
        return std::nullopt;
    }
}
