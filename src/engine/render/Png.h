#pragma once

#include "packs/Picture.h"

#include <span>

// The colours of a Picture are multiplied by alpha, those in a PNG file aren't: reading and writing convert
// them. Both throw DataError with the reason.
Picture readPng(std::span<const std::uint8_t> png, std::string_view source, int largestSide = 8192);
Bytes writePng(const Picture& picture);
