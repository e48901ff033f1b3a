#pragma once

#include "content/SpecialOffer.h"

#include <functional>
#include <optional>

// The offers of the downloaded pack. Their members' names are matched without case, and some only
// say what an offer is made from: "_type", "_name". None, and a line in the log, when the text is
// no such document. An offer that can't be read is left out alone, since a pack may be newer than
// the program; `unread` says which, and why.
std::optional<SpecialOffersBallanceData> offersFrom(
    std::string_view text, std::vector<std::string>* unread = nullptr);

// Why nobody can be sold this offer; empty when it is fine. `has` knows the templates that there are.
std::string offerFault(const SpecialOffer& offer, const std::function<bool(std::string_view key)>& has);
