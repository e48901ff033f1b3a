#pragma once

#include "packs/Picture.h"

#include <span>

// PNG files hold colours that are not multiplied by alpha; a Picture that is to be drawn has them multiplied.
// Throws DataError with the reason.
Picture readPng(std::span<const std::uint8_t> png, std::string_view source, int largestSide = 8192);
Bytes writePng(const Picture& picture);
