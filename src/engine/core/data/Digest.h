#pragma once

#include "data/Bytes.h"

#include <array>
#include <optional>

using Md5 = std::array<std::uint8_t, 16>;

Md5 md5(std::span<const std::uint8_t> bytes);
Md5 hmacMd5(std::span<const std::uint8_t> key, std::span<const std::uint8_t> message);
// `before` is the checksum of the bytes that come before these.
std::uint32_t crc32(std::span<const std::uint8_t> bytes, std::uint32_t before = 0);

std::uint32_t murmur3(std::span<const std::uint8_t> bytes, std::uint32_t seed);  // the 32-bit variant of x86

std::string toHex(std::span<const std::uint8_t> bytes);
std::string toBase64(std::span<const std::uint8_t> bytes);
std::optional<Bytes> fromBase64(std::string_view text);

// A random (version 4) identifier in its standard 16-byte form: the first three fields are little-endian.
struct Guid {
    std::array<std::uint8_t, 16> bytes{};
    static Guid random();
    [[nodiscard]] std::string text() const;  // 8-4-4-4-12 lower-case digits
    friend bool operator==(const Guid&, const Guid&) = default;
};
