/*
 * Performs a tune on construction and keeps the MIDI bytes, the timings and a hash, so the hash is
 * known before a program runs. Writing goes through temporary files beside the target: fluidsynth
 * plays the MIDI, then sox applies the tune's effects. The rest happens in memory, where a loop is
 * cut to one repetition and the loudness is set.
 */
#include "sounds/Recording.h"

#include "common/Programs.h"
#include "common/Sources.h"
#include "data/Digest.h"
#include "sounds/Performance.h"

#include <fmt/format.h>

#include <cmath>

namespace {

constexpr const char* soundFont = "/usr/share/sounds/sf3/FluidR3Mono_GM.sf3";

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
    const Path midi = wav.native() + ".mid", commands = wav.native() + ".load",
               played = wav.native() + "-0.wav";
    writeFile(midi, m_midi);
    // Fluidsynth is told not to reset itself. A reset reads the font's first instruments, which takes longer
    // than a short tune.
    writeFile(commands, bytesOf(fmt::format("load {} 0\n", soundFont)));
    Words play{"fluidsynth", "-ni", "-r", std::to_string(Wave::rate), "-g", "0.7", "-R", "1", "-C", "0"};
    for (const char* setting : {"synth.default-soundfont=", "player.reset-synth=0",
             "synth.dynamic-sample-loading=1", "audio.period-size=4096"})
        play.insert(play.end(), {"-o", setting});
    play.insert(play.end(), {"-T", "wav", "-O", "float", "-F", newFile, "-f", commands, midi});
    makeFile(played, play, m_name);
    Words effects{"sox", "-R", played, "-e", "floating-point", "-b", "32", "-t", "wav", newFile};
    for (const std::string& word : wordsOf(m_effects)) effects.push_back(word);
    makeFile(wav, effects, m_name);
    for (const Path& file : {midi, commands, played}) std::filesystem::remove(file);

    Wave sound = Wave::read(wav);
    // The loop is cut first, so that the lead-in doesn't count in the loudness. A loop is measured
    // as a whole, another tune by its loudest tenth of a second.
    if (m_loop) closeLoop(sound);
    using enum Wave::Measured;
    if (m_loudness) sound.setLoudness(*m_loudness, m_loop ? whole : loudestTenth, m_name);
    sound.write(wav);
}

// Mixes the end of a loop into the moments before its beginning, so that nobody hears where it repeats.
void Recording::closeLoop(Wave& sound) const {
    std::vector<float>& values = sound.values;
    const std::size_t begin = sound.valuesIn(m_leadIn), end = begin + sound.valuesIn(m_length);
    // With a lead-in of 2 s and a length of 10 s, the sound from 11.95 s to 12 s fades into that
    // from 1.95 s to 2 s. The last share is 1, so the end leads straight into the value at 2 s,
    // where the loop begins. Without a lead-in the seam is 0 and nothing is mixed.
    const std::size_t seam = std::min(sound.valuesIn(0.05), begin);
    // The recording may stop before the loop does; silence fills the rest.
    values.resize(std::max(values.size(), end));
    for (std::size_t i = 0; i < seam; ++i)
        values[end - seam + i] = std::lerp(values[end - seam + i], values[begin - seam + i],
            static_cast<float>(i + 1) / static_cast<float>(seam));
    // The end is cut before the lead-in, because `end` counts from the beginning of the lead-in.
    values.resize(end);
    values.erase(values.begin(), values.begin() + static_cast<std::ptrdiff_t>(begin));
}
