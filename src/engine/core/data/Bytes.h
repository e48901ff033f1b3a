#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

using Bytes = std::vector<std::uint8_t>;

std::span<const std::uint8_t> bytesOf(std::string_view text);
std::string_view textOf(std::span<const std::uint8_t> bytes);

// Reads little-endian numbers and length-prefixed texts. Reading past the end throws DataError.
class ByteReader {
public:
    explicit ByteReader(std::span<const std::uint8_t> bytes, std::string_view source)
        : m_bytes(bytes), m_source(source) {}

    std::uint8_t u8();
    std::uint16_t u16();
    std::uint32_t u32();
    std::uint64_t u64();
    std::int32_t i32() { return static_cast<std::int32_t>(u32()); }
    std::int64_t i64() { return static_cast<std::int64_t>(u64()); }
    float f32();
    std::span<const std::uint8_t> bytes(std::size_t count);
    std::string text();  // a text behind its length in bytes, which is written 7 bits at a time
    // Reads the number of things that follow, as an int32. Throws when the rest of the bytes is too short for
    // so many.
    std::size_t count(std::size_t leastBytesEach);

    [[nodiscard]] std::size_t left() const { return m_bytes.size() - m_at; }
    [[noreturn]] void fail(std::string_view problem) const;

private:
    template <class T>
    T number();

    std::span<const std::uint8_t> m_bytes;
    std::string_view m_source;
    std::size_t m_at = 0;
};

class ByteWriter {
public:
    void u8(std::uint8_t value) { m_out.push_back(value); }
    void u16(std::uint16_t value) { number(value); }
    void u32(std::uint32_t value) { number(value); }
    void u64(std::uint64_t value) { number(value); }
    void i32(std::int32_t value) { number(static_cast<std::uint32_t>(value)); }
    void i64(std::int64_t value) { number(static_cast<std::uint64_t>(value)); }
    void f32(float value);
    void bytes(std::span<const std::uint8_t> value) { m_out.insert(m_out.end(), value.begin(), value.end()); }
    void text(std::string_view value);

    void reserve(std::size_t size) { m_out.reserve(size); }
    [[nodiscard]] const Bytes& written() const { return m_out; }
    Bytes take() { return std::move(m_out); }

private:
    template <class T>
    void number(T value) {
        for (std::size_t i = 0; i < sizeof value; ++i)
            m_out.push_back(static_cast<std::uint8_t>(value >> (8 * i)));
    }
    Bytes m_out;
};
