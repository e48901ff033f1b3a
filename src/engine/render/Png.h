#pragma once

#include "packs/Picture.h"

#include <span>

// The colours in PNG files aren't multiplied by alpha. Those of a Picture that is to be
// drawn are. Throws DataError with the reason.
Picture readPng(std::span<const std::uint8_t> png, std::string_view source, int largestSide = 8192);
Bytes writePng(const Picture& picture);
