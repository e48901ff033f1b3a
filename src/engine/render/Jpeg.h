#pragma once

#include "packs/Picture.h"

#include <span>

// Throws DataError with the reason: for broken files, for files without their end, and
// for pictures with a side longer than `largestSide`.
Picture readJpeg(std::span<const std::uint8_t> jpeg, std::string_view source, int largestSide);
