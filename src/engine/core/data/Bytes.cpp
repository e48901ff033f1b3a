/*
 * Turns raw bytes into numbers and texts and back. ByteReader moves a position forward through
 * bytes that it doesn't own, and its reads all end in bytes(), which checks the range and moves
 * the position. ByteWriter's part here mirrors the reader's float and text formats.
 */
#include "data/Bytes.h"

#include "data/Json.h"

#include <fmt/format.h>

#include <bit>

std::span<const std::uint8_t> bytesOf(std::string_view text) {
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}
std::string_view textOf(std::span<const std::uint8_t> bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

void ByteReader::fail(std::string_view problem) const {
    throw DataError(fmt::format("{}, byte {} of {}: {}", m_source, m_at, m_bytes.size(), problem));
}

std::span<const std::uint8_t> ByteReader::bytes(std::size_t count) {
    // Compares with left() because m_at + count could overflow. The position moves only after the
    // check, so the message names where the read began.
    if (count > left()) fail(fmt::format("{} bytes expected, {} left", count, left()));
    const auto result = m_bytes.subspan(m_at, count);
    m_at += count;
    return result;
}

template <class T>
T ByteReader::number() {
    T result = 0;
    std::size_t place = 0;
    // The first byte is the lowest: 78 56 34 12 gives 0x12345678.
    for (const std::uint8_t byte : bytes(sizeof(T)))
        result = static_cast<T>(result | static_cast<T>(byte) << 8 * place++);
    return result;
}

std::uint8_t ByteReader::u8() { return number<std::uint8_t>(); }
std::uint16_t ByteReader::u16() { return number<std::uint16_t>(); }
std::uint32_t ByteReader::u32() { return number<std::uint32_t>(); }
std::uint64_t ByteReader::u64() { return number<std::uint64_t>(); }
float ByteReader::f32() { return std::bit_cast<float>(u32()); }

std::string ByteReader::text() {
    std::uint64_t length = 0;
    for (unsigned shift = 0;; shift += 7) {
        const std::uint8_t byte = u8();
        // The fifth byte may add only 3 bits to the 28 before it, which keeps lengths below 2^31.
        // It also ends the loop, as 7 is below 0x80.
        if (shift == 28 && byte > 7) fail("the length of a text is out of range");
        length |= static_cast<std::uint64_t>(byte & 0x7F) << shift;
        if (byte < 0x80) break;
    }
    return std::string(textOf(bytes(length)));
}

// leastBytesEach must not be 0, as it divides. With 10 bytes left and 4 each, a count of 3 fails.
std::size_t ByteReader::count(std::size_t leastBytesEach) {
    const std::int32_t number = i32();
    if (number < 0 || static_cast<std::size_t>(number) > left() / leastBytesEach)
        fail(fmt::format("{} entries don't fit into the {} bytes left", number, left()));
    return static_cast<std::size_t>(number);
}

void ByteWriter::f32(float value) { u32(std::bit_cast<std::uint32_t>(value)); }

void ByteWriter::text(std::string_view value) {
    std::size_t length = value.size();
    // 300 is written as AC 02: the low 7 bits with the continuation bit, then 300 >> 7.
    for (; length >= 0x80; length >>= 7) u8(static_cast<std::uint8_t>(length | 0x80));
    u8(static_cast<std::uint8_t>(length));
    bytes(bytesOf(value));
}
