#pragma once

#include <array>
#include <cstdint>
#include <random>

// Knuth's subtractive generator. The same seed gives the same numbers on every machine and in every version.
class SeededRandom {
public:
    explicit SeededRandom(std::int32_t seed);

    std::int32_t next();                  // 0 .. 2147483646
    std::int32_t next(std::int32_t end);  // 0 .. end - 1; 0 when there is nothing to choose
    std::int32_t next(std::int32_t begin, std::int32_t end);  // begin .. end - 1
    double nextDouble();                                      // 0 up to, not including, 1

    // Equal generators will draw the same numbers.
    friend bool operator==(const SeededRandom&, const SeededRandom&) = default;

private:
    std::array<std::int32_t, 56> m_table{};
    int m_first = 0;
    int m_second = 21;
};

// Random numbers that needn't be the same in every run: for effects, pauses, shuffled tips. Tests seed them.
class LooseRandom {
public:
    LooseRandom() : m_bits(anySeed()) {}
    explicit LooseRandom(std::uint32_t seed) : m_bits(seed) {}
    static void repeat();  // from here on each new LooseRandom draws the same in every run
    void seed(std::uint32_t seed) { m_bits.seed(seed); }
    float range(float low, float high);
    int range(int begin, int end);  // begin .. end - 1

private:
    static std::uint32_t anySeed();

    std::mt19937 m_bits;
};
