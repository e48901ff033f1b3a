/*
 * Computes checksums and hashes, converts bytes to hex and Base64 text, and makes random
 * identifiers. OpenSSL does the MD5, HMAC, Base64 and random work and zlib the CRC, while murmur3
 * is written out here. The functions share no state. A failing digest or random source throws, but
 * Base64 that can't be decoded gives an empty optional.
 */
#include "data/Digest.h"

#include <fmt/format.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <zlib.h>

#include <bit>
#include <stdexcept>

Md5 md5(std::span<const std::uint8_t> bytes) {
    Md5 digest{};
    if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_md5(), nullptr))
        throw std::runtime_error("this machine's OpenSSL has no MD5");
    return digest;
}

Md5 hmacMd5(std::span<const std::uint8_t> key, std::span<const std::uint8_t> message) {
    Md5 digest{};
    if (!HMAC(EVP_md5(), key.data(), static_cast<int>(key.size()), message.data(), message.size(),
            digest.data(), nullptr))
        throw std::runtime_error("this machine's OpenSSL has no HMAC-MD5");
    return digest;
}

// Long data can be summed in pieces: crc32(b, crc32(a)) equals the checksum of a followed by b.
std::uint32_t crc32(std::span<const std::uint8_t> bytes, std::uint32_t before) {
    return static_cast<std::uint32_t>(::crc32_z(before, bytes.data(), bytes.size()));
}

std::uint32_t murmur3(std::span<const std::uint8_t> bytes, std::uint32_t seed) {
    std::uint32_t hash = seed;
    // Takes four bytes at a time, lowest first. A shorter last block is mixed in as well, but
    // without the rotate-and-add step that follows a full one.
    for (std::size_t at = 0; at < bytes.size(); at += 4) {
        const std::size_t length = std::min<std::size_t>(4, bytes.size() - at);
        std::uint32_t block = 0;
        for (std::size_t i = 0; i < length; ++i)
            block |= static_cast<std::uint32_t>(bytes[at + i]) << (8 * i);
        block = std::rotl(block * 0xcc9e2d51u, 15) * 0x1b873593u;
        hash ^= block;
        if (length == 4) hash = std::rotl(hash, 13) * 5 + 0xe6546b64u;
    }
    // Without the length, one zero byte and two zero bytes would hash alike, since a zero block
    // leaves the hash unchanged.
    hash ^= static_cast<std::uint32_t>(bytes.size());
    hash = (hash ^ hash >> 16) * 0x85ebca6bu;
    hash = (hash ^ hash >> 13) * 0xc2b2ae35u;
    return hash ^ hash >> 16;
}

std::string toHex(std::span<const std::uint8_t> bytes) {
    std::string text;
    for (const std::uint8_t byte : bytes) fmt::format_to(std::back_inserter(text), "{:02x}", byte);
    return text;
}

std::string toBase64(std::span<const std::uint8_t> bytes) {
    // Every 3 bytes or part of them become 4 characters, and EVP_EncodeBlock adds a terminating
    // zero. So 4 bytes need room for 9 characters, and the resize below cuts them to 8.
    std::string text(4 * ((bytes.size() + 2) / 3) + 1, '\0');
    const int length = EVP_EncodeBlock(
        reinterpret_cast<unsigned char*>(text.data()), bytes.data(), static_cast<int>(bytes.size()));
    text.resize(static_cast<std::size_t>(length));
    return text;
}

std::optional<Bytes> fromBase64(std::string_view text) {
    if (text.size() % 4 != 0) return std::nullopt;
    Bytes bytes(text.size() / 4 * 3);
    const int length = EVP_DecodeBlock(
        bytes.data(), reinterpret_cast<const unsigned char*>(text.data()), static_cast<int>(text.size()));
    if (length < 0) return std::nullopt;
    // EVP_DecodeBlock counts padding as decoded zero bytes. "TQ==" gives a length of 3, of which 2
    // are dropped.
    const std::size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
    bytes.resize(static_cast<std::size_t>(length) - padding);
    return bytes;
}

Guid Guid::random() {
    Guid guid;
    if (RAND_bytes(guid.bytes.data(), static_cast<int>(guid.bytes.size())) != 1)
        throw std::runtime_error("this machine gives no random bytes");
    // Marks the identifier as a random one: the high digit of its third field is the version, and the two
    // high bits of the fourth field are the variant.
    guid.bytes[7] = static_cast<std::uint8_t>((guid.bytes[7] & 0x0F) | 0x40);
    // Sets the top two bits to 10, so the fourth group of the text starts with 8, 9, a or b.
    guid.bytes[8] = static_cast<std::uint8_t>((guid.bytes[8] & 0x3F) | 0x80);
    return guid;
}

std::string Guid::text() const {
    // Places in the order of printing, with -1 for a dash. The first three fields are stored
    // lowest byte first and so are printed backwards: byte 7, which holds the version, leads the
    // third group.
    constexpr int order[] = {3, 2, 1, 0, -1, 5, 4, -1, 7, 6, -1, 8, 9, -1, 10, 11, 12, 13, 14, 15};
    std::string text;
    for (const int place : order)
        if (place < 0)
            text += '-';
        else
            fmt::format_to(std::back_inserter(text), "{:02x}", bytes[static_cast<std::size_t>(place)]);
    return text;
}
