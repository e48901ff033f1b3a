#pragma once

#include "content/SpecialOffer.h"

#include <optional>

// The offers of the downloaded pack. Their members' names are matched without case, and some only say what an offer is made
// from: "_type", "_name". None, and logged, when the text is no such document.
std::optional<SpecialOffersBallanceData> offersFrom(std::string_view text);
