/*
 * Reads and writes wave files of 32-bit floating-point samples and brings them to a wanted
 * loudness. The channels lie interleaved in `values`, so lengths and positions are counted in
 * whole moments, with one value for each channel. setLoudness() measures with libebur128, scales
 * the samples in place, and refuses a result whose peaks come too close to full scale.
 */
#include "sounds/Wave.h"

#include "common/Sources.h"

#include <ebur128.h>
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstring>

Wave Wave::read(const Path& wav) {
    const Bytes bytes = readFile(wav).value_or(Bytes());
    ByteReader reader(bytes, wav.native());
    constexpr std::size_t beforeChunks = 12;  // "RIFF", a size, and "WAVE"
    reader.bytes(beforeChunks);
    Wave wave;
    for (;;) {
        const std::string_view chunk = textOf(reader.bytes(4));
        const std::size_t size = reader.u32();
        // The size may be too large: some programs write it before they know how long the sound gets.
        const std::span<const std::uint8_t> content = reader.bytes(std::min(size, reader.left()));
        // The number of channels follows the two bytes of the format; its low byte is enough here.
        if (chunk == "fmt ") wave.channels = content[2];
        // Other chunks are skipped by their size. "fmt " comes before "data", so the channels are
        // known when the loop ends.
        if (chunk != "data") continue;
        wave.values.resize(content.size() / sizeof(float));
        std::memcpy(wave.values.data(), content.data(), wave.values.size() * sizeof(float));
        return wave;
    }
}

void Wave::write(const Path& wav) const {
    constexpr int floatingPoint = 3;
    const auto size = static_cast<std::uint32_t>(values.size() * sizeof(float));
    const auto each = static_cast<std::uint16_t>(static_cast<std::size_t>(channels) * sizeof(float));
    ByteWriter file;
    file.bytes(bytesOf("RIFF"));
    // What follows this field besides the samples: 4 bytes for "WAVE", 24 for the format chunk and
    // 8 for the head of the data chunk.
    file.u32(size + 36);
    file.bytes(bytesOf("WAVEfmt "));
    file.u32(16);
    file.u16(floatingPoint);
    file.u16(static_cast<std::uint16_t>(channels));
    file.u32(rate);
    file.u32(rate * each);
    file.u16(each);
    file.u16(8 * sizeof(float));
    file.bytes(bytesOf("data"));
    file.u32(size);
    file.bytes({reinterpret_cast<const std::uint8_t*>(values.data()), size});
    writeFile(wav, file.written());
}

std::size_t Wave::valuesIn(double seconds) const {
    // Rounded before the channels are multiplied in, so that the result is a whole number of
    // moments and a cut there can't swap left and right.
    return static_cast<std::size_t>(std::lround(seconds * rate)) * static_cast<std::size_t>(channels);
}

double Wave::loudness(Measured measured) const {
    constexpr double part = 0.01;
    const std::size_t moments = values.size() / static_cast<std::size_t>(channels);
    ebur128_state* meter =
        ebur128_init(static_cast<unsigned>(channels), rate, EBUR128_MODE_I | EBUR128_MODE_M);
    double loudest = -HUGE_VAL;
    if (measured == Measured::whole) {
        ebur128_add_frames_float(meter, values.data(), moments);
        ebur128_loudness_global(meter, &loudest);
    } else {
        // Fed in steps of 10 ms, with the last 100 ms measured after each step, so that a short
        // peak of loudness isn't missed between two windows.
        for (std::size_t at = 0; at < values.size(); at += valuesIn(part)) {
            const std::size_t count = std::min(valuesIn(part), values.size() - at);
            double now = -HUGE_VAL;
            ebur128_add_frames_float(meter, &values[at], count / static_cast<std::size_t>(channels));
            ebur128_loudness_window(meter, 100, &now);
            loudest = std::max(loudest, now);
        }
    }
    ebur128_destroy(&meter);
    return loudest;
}

void Wave::setLoudness(double wanted, Measured measured, std::string_view name) {
    constexpr float highest = 0.89f;  // -1 dB
    const double now = loudness(measured);
    // Silence measures as minus infinity, and no gain could bring it to a loudness.
    if (!std::isfinite(now)) throw DataError(fmt::format("{}: is silent", name));
    // From decibels to a factor: from -26 to -20 is 6 dB, which about doubles the samples.
    const auto gain = static_cast<float>(std::pow(10, (wanted - now) / 20));
    float peak = 0;
    for (float& value : values) peak = std::max(peak, std::abs(value *= gain));
    // The message tells the loudness at which the peak would just fit. If -20 was wanted and the
    // peak is 1.78, twice the limit, it names -26.0.
    if (peak > highest)
        throw DataError(fmt::format("{}: its peaks don't fit at this loudness; {:.1f} is possible", name,
            wanted + 20 * std::log10(highest / peak)));
}
