/*
 * Reads the lines of a mixture into voices, closing effects and a loudness, then builds the sound
 * with sox. Lines are added first; plays() then tells which other sounds are needed, and write()
 * asks wavOf for their files. Each voice is made as a file of its own before all are mixed into
 * one.
 */
#include "sounds/Mixture.h"

#include "common/Sources.h"
#include "sounds/Wave.h"
#include "text/Text.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

// The line must have at least one word. For a voice, the first word is its delay in seconds. A
// later "then" line replaces the effects of an earlier one.
void Mixture::add(const Words& line) {
    const std::string& first = line[0];
    if (first == "then") {
        m_effects.assign(line.begin() + 1, line.end());
        return;
    }
    if (first == "loudness" && line.size() == 2) {
        m_loudness = numberFrom<double>(line[1]);
        return;
    }
    Voice voice;
    std::size_t read = 1;  // words read so far
    if (line.size() > 2 && line[1] == "play") {
        voice.plays = line[2];
        read = 3;
    } else if (line.size() > 4 && line[1] == "note") {
        voice.plays = fmt::format("_note {} {}", line[2], line[3]);
        const double length = numberFrom<double>(line[4]).value_or(0);
        // The note fades out over the last 80 % of its length: a length of 2 gives a fade of 1.600
        // that begins at 0.4 seconds.
        voice.effects = {"fade", "l", "0", line[4], fmt::format("{:.3f}", length * 0.8)};
        read = 5;
    } else if (line.size() < 3 || line[1] != "synth")
        throw DataError(fmt::format("{}: '{}' is no voice", m_name, fmt::join(line, " ")));
    // For a tone, only the delay has been read, so "synth" itself becomes the first effect.
    voice.effects.insert(voice.effects.end(), line.begin() + static_cast<std::ptrdiff_t>(read), line.end());
    // The delay comes last, so that the times in the voice's own effects count from its beginning
    // and not from the silence before it.
    voice.effects.insert(voice.effects.end(), {"pad", first});
    if (!voice.plays.empty()) m_plays.insert(voice.plays);
    m_voices.push_back(std::move(voice));
}

// The mixture's name is left out, so mixtures that differ only in name give equal texts.
std::string Mixture::text() const {
    std::string all = fmt::format("{} then {}", m_loudness.value_or(0), fmt::join(m_effects, " "));
    for (const Voice& voice : m_voices)
        all += fmt::format("\n{}: {}", voice.plays, fmt::join(voice.effects, " "));
    return all;
}

void Mixture::write(const Path& wav, const std::function<Path(const std::string&)>& wavOf) const {
    if (m_voices.empty()) throw DataError(m_name + " has no voice");
    // A tone has no input file, so sox must be told the sample rate.
    const Words made{"-n", "-r", std::to_string(Wave::rate)};
    Words mix{"sox", "-R"}, voices;
    for (const Voice& voice : m_voices) {
        voices.push_back(fmt::format("{}-{}.wav", wav.native(), voices.size()));
        Words command{"sox", "-R"};
        if (voice.plays.empty())
            command.insert(command.end(), made.begin(), made.end());
        else
            command.push_back(wavOf(voice.plays));
        command.insert(command.end(), {"-c", "1", "-t", "wav", newFile});
        command.insert(command.end(), voice.effects.begin(), voice.effects.end());
        makeFile(voices.back(), command, m_name);
    }
    // sox refuses to mix fewer than two inputs, so a single voice passes through with only the
    // closing effects.
    if (voices.size() > 1) mix.emplace_back("-m");
    mix.insert(mix.end(), voices.begin(), voices.end());
    mix.insert(mix.end(), {"-e", "floating-point", "-b", "32", "-t", "wav", newFile});
    mix.insert(mix.end(), m_effects.begin(), m_effects.end());
    makeFile(wav, mix, m_name);
    for (const std::string& voice : voices) std::filesystem::remove(voice);
    // Without a loudness the mix stays as sox made it; otherwise it is read back, adjusted and
    // written over the same file.
    if (!m_loudness) return;
    Wave sound = Wave::read(wav);
    sound.setLoudness(*m_loudness, Wave::Measured::loudestTenth, m_name);
    sound.write(wav);
}

std::string Mixture::tuneOfNote(std::string_view sound) {
    // Expects a name that isNote accepts, with both words after it: "_note 12 c5" becomes a track
    // of program 12 with one bar that holds c5.
    const Words words = wordsOf(sound);
    return fmt::format("track one {} 127\nA | {} _ _ _ |\nthen channels 1 gain -n -3", words[1], words[2]);
}
