#include "SheetFaults.h"

#include "content/BalanceFaults.h"
#include "content/SpecialOfferText.h"
#include "data/Json.h"

#include <algorithm>
#include <set>

namespace {

std::vector<std::string> offerFaults(const Pack& content, const Path& file) {
    const std::optional<std::string> text = readTextFile(file);
    if (!text) return {};  // content without offers
    std::vector<std::string> faults;
    try {
        parseJson(*text, file.filename().native());  // throws an error that names the place of the mistake
    } catch (const DataError& error) {
        return {error.what()};
    }
    const auto offers = offersFrom(*text, &faults);
    if (!offers || (offers->SpecialOffers.empty() && faults.empty())) faults.push_back("there are no offers");
    std::set<std::string> ids;
    for (const SpecialOffer& offer : offers.value_or(SpecialOffersBallanceData()).SpecialOffers) {
        std::string fault = offerFault(offer, [&](std::string_view key) { return content.has(key); });
        if (fault.empty() && !ids.insert(offer.backOfficeID).second) fault = "has the id of another offer";
        if (!fault.empty())
            faults.push_back(fmt::format("'{}' ({}) {}", offer.name, offer.backOfficeID, fault));
    }
    for (std::string& fault : faults) fault = fmt::format("{}: {}", file.filename().native(), fault);
    return faults;
}

}  // namespace

std::vector<std::string> sheetFaults(Pack& content, const Path& folder) {
    std::vector<std::string> faults =
        offerFaults(content, folder / "special_offer/SpecialOffers_SpecialOffers.json");
    for (const std::string_view key : content.keys())
        if (content.type(key) == "text")
            std::ranges::move(balanceFaults(key, *content.text(key)), std::back_inserter(faults));
    return faults;
}
