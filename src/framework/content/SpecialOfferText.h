#pragma once

#include "content/SpecialOffer.h"

#include <functional>
#include <optional>

// The offers of the downloaded pack. The names of their members are matched without regard to case. Some
// members have a second name, such as "_type", which the content build doesn't take. Returns nothing, and
// logs it, when the text is no such document. An offer that can't be read is left out, since a pack may be
// newer than the program.
std::optional<SpecialOffersBallanceData> offersFrom(std::string_view text);

// Why this offer can't be sold to anybody; empty when it can. `has` says whether a template exists.
std::string offerFault(const SpecialOffer& offer, const std::function<bool(std::string_view key)>& has);
