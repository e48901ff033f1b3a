#include "sounds/Performance.h"

#include "base/Random.h"
#include "sounds/Midi.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

namespace {

// How people play each family of instruments. The rows are in the order of General MIDI.
struct Hands {
    int last;           // the last program of this family
    double roll = 0;    // seconds from one note of a chord to the next
    double behind = 0;  // seconds after the beat
    // Instruments that are played by breath, bow or bellows. Their notes swell and fade, and phrases end a
    // little early to breathe in.
    bool sustains = false;
    int vibrato = 0;  // vibrato of long notes, after their beginning; 127 is half a semitone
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

// Turns beats into seconds. The last bar of a part may be played slower.
class Pace {
public:
    explicit Pace(const Tune& tune) : m_tune(tune) {}
    [[nodiscard]] double at(double beat) const {
        double stretched = beat;
        for (const double end : m_tune.partEnds) {
            // How far the beat is in the part's last bar, from 0 to 1.
            const double way = std::clamp((beat - end) / m_tune.beats + 1, 0.0, 1.0);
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

// A player with his track.
class Player {
public:
    Player(const Tune& tune, const Track& track, int seed)
        : m_tune(tune), m_track(track), m_hands(handsFor(track)), m_pace(tune), m_random(seed) {}

    std::vector<Sounding> play() {
        std::vector<Note> notes = m_track.notes;
        std::ranges::stable_sort(notes, {}, &Note::begin);
        vary(notes);
        double middle = 0;
        for (const Note& note : notes) middle += note.pitch / static_cast<double>(notes.size());

        std::vector<Sounding> played;
        for (auto chord = notes.begin(); chord != notes.end();) {
            const auto next = std::find_if(
                chord, notes.end(), [&](const Note& note) { return note.begin > chord->begin + 1e-6; });
            const Beat beat = beatOf(*chord);
            const double late = lateness(beat);
            for (auto note = chord; note != next; ++note) {
                // The strings of a chord are struck from the lowest to the highest. Between the beats it is
                // the other way round, because the hand comes back.
                const auto string = static_cast<double>(beat == Beat::off ? next - note - 1 : note - chord);
                const double begin = m_pace.at(note->begin) + m_tune.feel * (late + string * m_hands.roll);
                const bool goesOn = next != notes.end() && next->begin < note->end + 1e-3;
                played.push_back({begin, ending(*note, goesOn), note->pitch, strength(*note, beat, middle)});
            }
            chord = next;
        }
        return played;
    }

    // For instruments played by breath or bow: sets how loud each long note is while it sounds.
    void shape(MidiTrack& midi, const std::vector<Sounding>& played, double shift) const {
        constexpr int modulation = 1, expression = 11;
        constexpr double step = 0.05, isShort = 0.3;
        if (m_tune.feel <= 0 || !m_hands.sustains) return;
        double last = -1;
        for (const Sounding& note : played) {
            if (std::exchange(last, note.begin) == note.begin) continue;  // another note of the same chord
            const double length = note.end - note.begin, weight = std::min(length / 1.5, 1.0);
            for (double at = 0; at < (length < isShort ? step : length); at += step) {
                const double way = at / length, moment = shift + note.begin + at;
                // How much softer the note is than at its loudest moment: 0 there, and 1 or more at its ends.
                const double below = way < 0.4 ? 1 - way / 0.4 : (way - 0.4) / 0.6 * 1.4;
                midi.control(moment, expression, static_cast<int>(120 - 20 * weight * below));
                const double stands = std::clamp((at - isShort) / 0.5, 0.0, 1.0);
                if (m_hands.vibrato > 0)
                    midi.control(moment, modulation, static_cast<int>(m_hands.vibrato * stands));
            }
        }
    }

private:
    enum class Beat { first, on, off };
    [[nodiscard]] Beat beatOf(const Note& note) const {
        const double inBar = std::fmod(note.begin + 1e-6, m_tune.beats);
        return inBar < 1e-3 ? Beat::first : std::fmod(inBar, 1) < 1e-3 ? Beat::on : Beat::off;
    }

    // A random number around 0. It is seldom farther from 0 than twice the spread.
    double chance(double spread) {
        return (m_random.nextDouble() + m_random.nextDouble() + m_random.nextDouble() - 1.5) * 2 * spread;
    }

    // How late a note begins, in seconds. Players slowly get ahead or behind, and meet again on the
    // first beat.
    double lateness(Beat beat) {
        m_drift = 0.85 * m_drift + chance(0.0035);
        return m_hands.behind + m_drift + chance(beat == Beat::first ? 0.002 : 0.004);
    }

    int strength(const Note& note, Beat beat, double middle) {
        const double accent = beat == Beat::first ? 5 : beat == Beat::on ? 0 : -4;
        const double height = m_track.drums ? 0 : std::clamp((note.pitch - middle) * 0.5, -6.0, 6.0);
        return std::clamp(
            static_cast<int>(note.strength + m_tune.feel * (accent + height + chance(4))), 1, 127);
    }

    // The time at which a note ends, in seconds. Notes that follow each other are tied. Before a rest, or
    // after a long time without a breath, a note ends early to breathe in.
    double ending(const Note& note, bool goesOn) {
        constexpr double oneBreath = 4, tied = 0.02;  // seconds
        const double end = m_pace.at(note.end), length = end - m_pace.at(note.begin);
        if (m_tune.feel <= 0 || !m_hands.sustains) return end;
        if (goesOn && (end - m_breathed < oneBreath || length < 0.6)) return end + tied;
        m_breathed = end - std::min(0.16, length / 4);
        return m_breathed;
    }

    // Leaves out some soft notes, or swaps them with the note before. They still fit the chord.
    void vary(std::vector<Note>& notes) {
        if (m_track.varies <= 0) return;
        std::vector<Note> kept;
        for (const Note& note : notes) {
            const bool free = note.strength == Note::soft && beatOf(note) != Beat::first;
            const double throwing = m_random.nextDouble() / m_track.varies;
            if (free && throwing < 0.5) continue;
            kept.push_back(note);
            if (!free || throwing >= 1 || kept.size() < 2) continue;
            Note& before = kept[kept.size() - 2];
            const bool sameHalf = std::floor(before.begin / 2) == std::floor(note.begin / 2);
            if (sameHalf && before.strength == Note::soft) std::swap(before.pitch, kept.back().pitch);
        }
        notes = std::move(kept);
    }

    const Tune& m_tune;
    const Track& m_track;
    const Hands& m_hands;
    Pace m_pace;
    SeededRandom m_random;
    double m_drift = 0, m_breathed = 0;
};

// Ends each note shortly before the same string or key is struck again.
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
