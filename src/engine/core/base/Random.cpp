/*
 * Draws numbers from two kinds of generator. The seeded one keeps its state in a table and two
 * places that walk round it, and its ranges go through nextDouble() and so through next(), one
 * draw for each number. The loose one takes its bits from mt19937, seeded by the system or, after
 * repeat(), by a counter.
 */
#include "base/Random.h"

#include <atomic>
#include <cstdlib>
#include <limits>

namespace {
constexpr std::int32_t modulus = std::numeric_limits<std::int32_t>::max();
constexpr std::int32_t golden = 161803398;

std::atomic<std::uint32_t> nextSeed = 0;  // 0 until repeat() is called
}  // namespace

SeededRandom::SeededRandom(std::int32_t seed) {
    // The smallest int has no positive counterpart, so std::abs can't take it.
    const std::int32_t positive = seed == std::numeric_limits<std::int32_t>::min() ? modulus : std::abs(seed);
    std::int32_t previous = golden - positive;
    std::int32_t current = 1;
    m_table[55] = previous;
    for (std::size_t i = 1; i < 55; ++i) {
        // 21 and 55 share no factor, so this fills places 1 to 54 once each: 21, 42, 8 and so on.
        const std::size_t place = 21 * i % 55;
        m_table[place] = current;
        current = previous - current;
        if (current < 0) current += modulus;
        previous = m_table[place];
    }
    for (int round = 0; round < 4; ++round)
        for (std::size_t i = 1; i < 56; ++i) {
            // The difference may leave the range of 32 bits, and is meant to wrap there.
            m_table[i] = static_cast<std::int32_t>(static_cast<std::uint32_t>(m_table[i]) -
                                                   static_cast<std::uint32_t>(m_table[1 + (i + 30) % 55]));
            if (m_table[i] < 0) m_table[i] += modulus;
        }
}

std::int32_t SeededRandom::next() {
    m_first = m_first == 55 ? 1 : m_first + 1;
    m_second = m_second == 55 ? 1 : m_second + 1;
    std::int32_t result =
        m_table[static_cast<std::size_t>(m_first)] - m_table[static_cast<std::size_t>(m_second)];
    // With modulus itself nextDouble() would reach 1, and a range its end.
    if (result == modulus) --result;
    if (result < 0) result += modulus;
    return m_table[static_cast<std::size_t>(m_first)] = result;
}

double SeededRandom::nextDouble() { return next() * (1.0 / modulus); }
// Draws even when there is no choice, so that later numbers don't depend on it.
std::int32_t SeededRandom::next(std::int32_t end) { return end > 0 ? next(0, end) : (next(), 0); }
std::int32_t SeededRandom::next(std::int32_t begin, std::int32_t end) {
    return static_cast<std::int32_t>(nextDouble() * (static_cast<double>(end) - begin)) + begin;
}

void LooseRandom::repeat() { nextSeed = 1; }
std::uint32_t LooseRandom::anySeed() { return nextSeed ? nextSeed++ : std::random_device{}(); }

float LooseRandom::range(float low, float high) {
    return low + (high - low) * static_cast<float>(m_bits() >> 8) / static_cast<float>(1 << 24);
}

int LooseRandom::range(int begin, int end) {
    // Unlike SeededRandom, this uses up no number for an empty range.
    if (end <= begin) return begin;
    return begin + static_cast<int>(m_bits() % static_cast<std::uint32_t>(end - begin));
}
