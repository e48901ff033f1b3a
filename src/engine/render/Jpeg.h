#pragma once

#include "packs/Picture.h"

#include <span>

// Throws DataError with the reason: also for a file whose end is missing, and for a picture with a longer side.
Picture readJpeg(std::span<const std::uint8_t> jpeg, std::string_view source, int largestSide);
