#pragma once

#include "packs/Picture.h"

#include <span>

// Throws DataError with the reason, also for a file whose end is missing, and for a picture with a side that
// is longer than `largestSide`.
Picture readJpeg(std::span<const std::uint8_t> jpeg, std::string_view source, int largestSide);
