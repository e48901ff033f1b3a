#pragma once

#include <cstdint>

namespace Quorb {

// A number that decides the player's progress, never held in memory as its plain value, but obfuscated.
class ProtectedInt {
public:
    static constexpr std::int32_t IN_MEMORY_OBFUSCATION = 0x5B3A96D1;

    constexpr ProtectedInt() = default;
    constexpr explicit ProtectedInt(std::int32_t value) { SetValue(value); }
    [[nodiscard]] constexpr std::int32_t Value() const { return m_encryptedValue ^ IN_MEMORY_OBFUSCATION; }
    constexpr void SetValue(std::int32_t value) { m_encryptedValue = value ^ IN_MEMORY_OBFUSCATION; }

private:
    std::int32_t m_encryptedValue = IN_MEMORY_OBFUSCATION;
};

}  // namespace Quorb
