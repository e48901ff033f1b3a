#include "Recording.h"

#include "Performance.h"
#include "Programs.h"
#include "Sources.h"
#include "data/Digest.h"

#include <ebur128.h>
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstring>

namespace {

constexpr const char* soundFont = "/usr/share/sounds/sf3/FluidR3Mono_GM.sf3";
constexpr int rate = 44100;

std::size_t valuesIn(double seconds) { return static_cast<std::size_t>(std::lround(seconds * rate)) * 2; }

const Words rawSound{"-t", "raw", "-r", std::to_string(rate), "-c", "2", "-e", "floating-point", "-b", "32"};

Words operator+(Words first, const Words& second) {
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

}  // namespace

Recording::Recording(const Tune& tune, std::string_view name)
    : m_name(fmt::format("sounds/{}", name)),
      m_effects(tune.effects),
      m_loudness(tune.loudness),
      m_loop(tune.loop) {
    Performance performance = perform(tune);
    m_midi = std::move(performance.midi);
    m_leadIn = performance.leadIn;
    m_length = performance.length;
    m_hash = toHex(md5(bytesOf(fmt::format(
        "{}{}{}{}{}{}", textOf(m_midi), m_effects, m_loudness.value_or(0), m_leadIn, m_length, soundFont))));
}

void Recording::write(const Path& wav) const {
    Stereo sound = played(wav);
    if (m_loop) closeLoop(sound);
    if (m_loudness) setLoudness(sound);
    const Path raw = wav.native() + ".raw";
    replaceFile(raw, {reinterpret_cast<const std::uint8_t*>(sound.data()), sound.size() * sizeof(float)},
        Flush::bySystem);
    runProgram(Words{"sox", "-R"} + rawSound + Words{raw, "-e", "floating-point", "-b", "32", wav}, m_name);
    std::filesystem::remove(raw);
}

Recording::Stereo Recording::played(const Path& beside) const {
    const Path midi = beside.native() + ".mid", raw = beside.native() + ".raw";
    replaceFile(midi, m_midi, Flush::bySystem);
    runProgram({"fluidsynth", "-ni", "-r", std::to_string(rate), "-g", "0.7", "-R", "1", "-C", "0", "-o",
                   "synth.dynamic-sample-loading=1", "-T", "raw", "-O", "float", "-F", raw, soundFont, midi},
        m_name);
    if (const Words effects = wordsOf(m_effects); !effects.empty()) {
        const Path better = raw.native() + "2";
        runProgram(Words{"sox", "-R"} + rawSound + Words{raw} + rawSound + Words{better} + effects, m_name);
        std::filesystem::rename(better, raw);
    }
    const Bytes bytes = readFile(raw).value_or(Bytes());
    Stereo sound(bytes.size() / sizeof(float));
    std::memcpy(sound.data(), bytes.data(), sound.size() * sizeof(float));
    for (const Path& file : {midi, raw}) std::filesystem::remove(file);
    return sound;
}

// Its last moments become those before its beginning, so that the step from the end to the beginning is none.
void Recording::closeLoop(Stereo& sound) const {
    const std::size_t begin = valuesIn(m_leadIn), end = begin + valuesIn(m_length);
    const std::size_t seam = std::min(valuesIn(0.05), begin);
    sound.resize(std::max(sound.size(), end));
    for (std::size_t i = 0; i < seam; ++i)
        sound[end - seam + i] = std::lerp(sound[end - seam + i], sound[begin - seam + i],
            static_cast<float>(i + 1) / static_cast<float>(seam));
    sound.resize(end);
    sound.erase(sound.begin(), sound.begin() + static_cast<std::ptrdiff_t>(begin));
}

void Recording::setLoudness(Stereo& sound) const {
    constexpr float highest = 0.89f;  // -1 dB
    ebur128_state* meter = ebur128_init(2, rate, EBUR128_MODE_I);
    double loudness = 0;
    ebur128_add_frames_float(meter, sound.data(), sound.size() / 2);
    ebur128_loudness_global(meter, &loudness);
    ebur128_destroy(&meter);
    if (!std::isfinite(loudness)) throw DataError(m_name + ": is too short or too soft to have a loudness");
    const auto gain = static_cast<float>(std::pow(10, (*m_loudness - loudness) / 20));
    float peak = 0;
    for (float& value : sound) peak = std::max(peak, std::abs(value *= gain));
    if (peak > highest)
        throw DataError(fmt::format("{}: its peaks don't fit at this loudness; {:.1f} is possible", m_name,
            *m_loudness + 20 * std::log10(highest / peak)));
}
