#include "Performance.h"

#include "Midi.h"
#include "base/Random.h"

#include <algorithm>
#include <cmath>

namespace {

// How the players of each family of instruments go about it. The rows stand in the order of General MIDI.
struct Hands {
    int last;           // program of this family
    double roll = 0;    // seconds from one note of a chord to the next
    double behind = 0;  // the beat, in seconds
    bool sustains =
        false;        // by breath, bow or bellows: notes swell and sink, phrases end in time to breathe in
    int vibrato = 0;  // of long notes, once they stand; 127 is half a half tone
};
constexpr Hands hands[] = {
    {.last = 7, .roll = 0.006},                                      // keys
    {.last = 15, .roll = 0.004, .behind = 0.002},                    // mallets and bells
    {.last = 23, .sustains = true},                                  // organs, accordion
    {.last = 31, .roll = 0.014, .behind = 0.003},                    // guitars
    {.last = 39, .behind = -0.003},                                  // basses
    {.last = 44, .behind = -0.01, .sustains = true, .vibrato = 30},  // bowed alone
    {.last = 45, .roll = 0.004},                                     // plucked strings
    {.last = 46, .roll = 0.028},                                     // harp
    {.last = 47},                                                    // timpani
    {.last = 54, .behind = -0.03, .sustains = true},                 // many strings, voices
    {.last = 79, .behind = 0.006, .sustains = true, .vibrato = 24},  // brass, reeds, pipes
    {.last = 103, .behind = -0.03, .sustains = true},                // electronic
    {.last = 127, .roll = 0.004, .behind = 0.003},                   // lute, thumb piano, steel drum
};
constexpr Hands drummer{.roll = 0.004};

const Hands& handsFor(const Track& track) {
    return track.drums ? drummer : *std::ranges::lower_bound(hands, track.program, {}, &Hands::last);
}

// From beats to seconds. The last bar of a part may take its time.
class Pace {
public:
    explicit Pace(const Tune& tune) : m_tune(tune) {}
    [[nodiscard]] double at(double beat) const {
        double stretched = beat;
        for (const double end : m_tune.partEnds) {
            const double way = std::clamp((beat - end) / m_tune.beats + 1, 0.0, 1.0);  // through that bar
            stretched += way * way * m_tune.linger * m_tune.beats;
        }
        return stretched * 60 / m_tune.tempo;
    }

private:
    const Tune& m_tune;
};

// A note as it sounds, in seconds.
struct Sounding {
    double begin, end;
    int pitch, strength;
};

// One player with one track.
class Player {
public:
    Player(const Tune& tune, const Track& track, int seed)
        : m_tune(tune), m_track(track), m_hands(handsFor(track)), m_pace(tune), m_random(seed) {}

    std::vector<Sounding> play() {
        std::vector<Note> notes = m_track.notes;
        std::ranges::stable_sort(notes, {}, &Note::begin);
        vary(notes);
        double middle = 0;
        for (const Note& note : notes) middle += note.pitch;
        middle /= static_cast<double>(std::max<std::size_t>(notes.size(), 1));

        std::vector<Sounding> played;
        double drift = 0, late = 0, breathed = 0;
        int inChord = 0;
        for (std::size_t i = 0; i < notes.size(); ++i) {
            const Note& note = notes[i];
            const double inBar = std::fmod(note.begin + 1e-6, m_tune.beats), inBeat = std::fmod(inBar, 1);
            const bool first = inBar < 1e-3, onBeat = inBeat < 1e-3;
            if (i > 0 && notes[i - 1].begin == note.begin)
                ++inChord;
            else {
                inChord = 0;
                drift = 0.85 * drift + chance(0.0035);
                late = m_hands.behind + drift + chance(first ? 0.002 : 0.004);
            }
            const double begin = m_pace.at(note.begin) + m_tune.feel * (late + inChord * m_hands.roll);
            double end = m_pace.at(note.end);
            if (m_tune.feel > 0 && m_hands.sustains) {
                const auto next = std::ranges::find_if(
                    notes, [&](const Note& other) { return other.begin > note.begin + 1e-6; });
                const bool goesOn = next != notes.end() && next->begin < note.end + 1e-3;
                constexpr double breath = 4;  // seconds
                if (!goesOn || (end - breathed > breath && end - begin > 0.6)) {
                    end -= std::min(0.16, (end - begin) / 4);
                    breathed = end;
                } else
                    end += 0.02;  // into the next one
            }
            const double accent = first ? 5 : onBeat ? 0 : -4;
            const double height = m_track.drums ? 0 : std::clamp((note.pitch - middle) * 0.5, -6.0, 6.0);
            const double strength = note.strength + m_tune.feel * (accent + height + chance(4));
            played.push_back({begin, end, note.pitch, std::clamp(static_cast<int>(strength), 1, 127)});
        }
        return played;
    }

    // Breath and bow: how strongly each long note sounds while it lasts.
    void shape(MidiTrack& midi, const std::vector<Sounding>& played, double shift) const {
        constexpr int modulation = 1, expression = 11;
        constexpr double step = 0.05;
        if (m_tune.feel <= 0 || !m_hands.sustains) return;
        for (const Sounding& note : played) {
            const double length = note.end - note.begin;
            for (double at = 0; at < length; at += step) {
                const double way = at / length, weight = std::min(length / 1.5, 1.0);
                const double swell = way < 0.4 ? 1 - way / 0.4 : (way - 0.4) / 0.6 * 1.4;
                midi.control(
                    shift + note.begin + at, expression, static_cast<int>(120 - 20 * weight * swell));
                if (m_hands.vibrato > 0)
                    midi.control(shift + note.begin + at, modulation,
                        static_cast<int>(m_hands.vibrato * std::clamp((at - 0.3) / 0.5, 0.0, 1.0)));
                if (length < 0.3) break;
            }
        }
    }

private:
    // Around 0, seldom farther away than twice the spread.
    double chance(double spread) {
        return (m_random.nextDouble() + m_random.nextDouble() + m_random.nextDouble() - 1.5) * 2 * spread;
    }

    // Soft notes are left out, or change places with the one before: what fits the chord still fits.
    void vary(std::vector<Note>& notes) {
        if (m_track.varies <= 0) return;
        std::vector<Note> kept;
        for (const Note& note : notes) {
            const bool free =
                note.strength == Note::soft && std::fmod(note.begin + 1e-6, m_tune.beats) > 1e-3;
            const double throwing = m_random.nextDouble() / m_track.varies;
            if (free && throwing < 0.5) continue;
            kept.push_back(note);
            if (free && throwing < 1 && kept.size() > 1) {
                Note& before = kept[kept.size() - 2];
                const bool sameHalf = std::floor(before.begin / 2) == std::floor(note.begin / 2);
                if (sameHalf && before.strength == Note::soft) std::swap(before.pitch, kept.back().pitch);
            }
        }
        notes = std::move(kept);
    }

    const Tune& m_tune;
    const Track& m_track;
    const Hands& m_hands;
    Pace m_pace;
    SeededRandom m_random;
};

// A string or key that sounds is let go before it is struck again.
void letGoInTime(std::vector<Sounding>& notes) {
    constexpr double between = 0.004;
    std::ranges::stable_sort(notes, {}, &Sounding::begin);
    std::map<int, Sounding*> sounding;
    for (Sounding& note : notes) {
        Sounding*& before = sounding[note.pitch];
        if (before) before->end = std::min(before->end, note.begin - between);
        before = &note;
    }
}

}  // namespace

Performance perform(const Tune& tune) {
    constexpr double longestLeadIn = 6, tail = 0.2;
    const double length = Pace(tune).at(tune.length),
                 leadIn = tune.loop ? std::min(length, longestLeadIn) : 0;
    const double end = leadIn + length + (tune.loop ? tail : 0);
    MidiFile file;
    int seed = 0;
    for (const Track& track : tune.tracks) {
        MidiTrack& midi = file.addTrack(track.drums);
        midi.begin(track.program, track.volume, track.pan);
        Player player(tune, track, ++seed);
        const std::vector<Sounding> once = player.play();
        std::vector<Sounding> all;
        for (int round = tune.loop ? -1 : 0; round <= (tune.loop ? 1 : 0); ++round) {
            const double shift = leadIn + round * length;
            std::vector<Sounding> heard;
            for (const Sounding& note : once)
                if (shift + note.begin < end && (round >= 0 || shift + note.begin >= 0))
                    heard.push_back(note);
            player.shape(midi, heard, shift);
            for (const Sounding& note : heard)
                all.push_back({shift + note.begin, shift + note.end, note.pitch, note.strength});
        }
        letGoInTime(all);
        for (const Sounding& note : all) midi.note(note.begin, note.end, note.pitch, note.strength);
    }
    return {file.written(end), leadIn, length};
}
