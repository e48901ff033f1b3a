/*
 * Reads the text of a tune and lays its parts out in time. The constructor goes through the lines:
 * settings go into m_tune, and notes go into the named parts of the latest track, as bars with
 * times of their own. Then tune() follows the order of the parts, repeats bars where a track has
 * fewer than the others, and turns the times into beats from the beginning of the tune. Errors in
 * a line are thrown with its number.
 */
#include "sounds/Tune.h"

#include "common/Sources.h"
#include "text/Text.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

// A note as it is written. Times are in beats from the beginning of its bar.
struct Sign {
    // The end may lie beyond the bar, when later "_" signs hold the note.
    double begin, end;
    // More than one for a chord, whose notes share their times and strength.
    std::vector<int> pitches;
    int strength;
};

using Bars = std::vector<std::vector<Sign>>;

struct Staff {
    Track track;
    // The bars of each part that this track plays, by the name of the part. A track may leave
    // parts out, and is silent there.
    std::map<std::string, Bars> parts;
};

class TuneReader {
public:
    TuneReader(std::string_view text, std::string_view name) : m_name(name) {
        for (const std::string& line : splitLines(text)) {
            // Counted before the line is read, so that fail() names lines from 1, with empty ones
            // included.
            ++m_line;
            readLine(std::string(trim(std::string_view(line).substr(0, line.find("//")))));
        }
        if (m_staves.empty()) fail("has no track");
        // Checked after the last line, because the order may be written before the tracks that
        // play its parts.
        for (const std::string& part : m_order)
            if (std::ranges::none_of(
                    m_staves, [&](const Staff& staff) { return staff.parts.contains(part); }))
                throw DataError(fmt::format("sounds/{}: no track plays the part '{}'", m_name, part));
    }

    Tune tune() const {
        Tune result = m_tune;
        for (const Staff& staff : m_staves) result.tracks.push_back(staff.track);
        for (const std::string& part : m_order) {
            // The longest track decides how many bars the part has. A track with 2 bars in a part
            // of 4 plays its bars 0, 1, 0, 1. A part without bars is passed over, which also
            // avoids a remainder by zero.
            std::size_t bars = 0;
            for (const Staff& staff : m_staves)
                if (const auto found = staff.parts.find(part); found != staff.parts.end())
                    bars = std::max(bars, found->second.size());
            // result.tracks was filled from m_staves in the same order, so one index serves both.
            for (std::size_t i = 0; i < m_staves.size(); ++i)
                if (const auto found = m_staves[i].parts.find(part); found != m_staves[i].parts.end())
                    for (std::size_t bar = 0; bar < bars && !found->second.empty(); ++bar)
                        addBar(result.tracks[i], found->second[bar % found->second.size()],
                            result.length + static_cast<double>(bar) * m_tune.beats);
            // Moved on after the tracks have been added, because they all begin the part at the
            // same beat.
            result.length += static_cast<double>(bars) * m_tune.beats;
            result.partEnds.push_back(result.length);
        }
        return result;
    }

private:
    [[noreturn]] void fail(std::string_view problem) const {
        throw DataError(fmt::format("sounds/{}, line {}: {}", m_name, m_line, problem));
    }

    void readLine(const std::string& line) {
        const std::vector<std::string> words = wordsOf(line);
        if (words.empty()) return;
        const std::string& first = words[0];
        // Gives the word at place i as a number, or `otherwise` when the line is too short:
        // "swing" alone means 0, "tempo" alone 100. A word that is no number is an error.
        const auto number = [&](std::size_t i, double otherwise) {
            if (i >= words.size()) return otherwise;
            const std::optional<double> given = numberFrom<double>(words[i]);
            if (!given) fail(fmt::format("'{}' is no number", words[i]));
            return *given;
        };
        if (first == "tempo")
            m_tune.tempo = number(1, 100);
        else if (first == "beats")
            m_tune.beats = number(1, 4);
        else if (first == "swing")
            m_swing = number(1, 0);
        else if (first == "feel")
            m_tune.feel = number(1, 1);
        else if (first == "linger")
            m_tune.linger = number(1, 0);
        else if (first == "loudness")
            m_tune.loudness = number(1, -20);
        else if (first == "order")
            m_order.assign(words.begin() + 1, words.end());
        else if (first == "loop")
            m_tune.loop = true;
        else if (first == "then")
            m_tune.effects = line.substr(first.size());
        else if (first == "track") {
            if (words.size() < 3) fail("a track has a name and a program");
            // MIDI has 16 channels, and one of them is for the drums.
            constexpr std::ptrdiff_t most = 15;  // channels, not counting that of the drums
            Track& track = m_staves.emplace_back().track;
            track.drums = words[2] == "drums";
            track.program = track.drums ? 0 : static_cast<int>(number(2, 0));
            track.volume = static_cast<int>(number(3, 100));
            track.pan = static_cast<int>(number(4, 64));
            track.varies = number(5, 0);
            // The new track is in m_staves already and counts too, so the 16th one without drums
            // fails.
            if (std::ranges::count_if(m_staves, [](const Staff& staff) { return !staff.track.drums; }) > most)
                fail(fmt::format("a tune has at most {} tracks beside the drums", most));
        } else if (line.find('|') != line.npos) {
            if (m_staves.empty()) fail("these notes belong to no track");
            // A further line with the same name adds its bars to the part, so a long part can be
            // spread over several lines.
            readBars(m_staves.back().parts[first], line.substr(line.find('|') + 1));
        } else if (words.size() == 3 && words[1] == "=") {
            if (m_staves.empty() || !m_staves.back().parts.contains(words[2]))
                fail(fmt::format("this track has no part '{}' yet", words[2]));
            // A copy, so bars that are added to one of the parts later don't appear in the other.
            m_staves.back().parts[first] = Bars(m_staves.back().parts[words[2]]);
        } else
            fail(fmt::format("'{}' is nothing that a tune has", first));
    }

    void readBars(Bars& bars, std::string text) {
        // The spaces make brackets words of their own, even where they are written close to a
        // note.
        text = replaceEach(replaceEach(text, "(", " ( "), ")", " ) ");
        for (const std::string& bar : split(text, '|')) {
            const std::vector<std::string> words = wordsOf(bar);
            // Nothing between two lines, or after the last one, makes no bar. A silent bar needs a
            // sign, such as ".".
            if (words.empty()) continue;
            std::size_t at = 0;
            bars.emplace_back();
            // The bar is divided by the beats known at this moment, while tune() sets the bars
            // apart by the final value. So "beats" has to come before the notes. The swing is
            // added in tune() and may stand anywhere.
            readShared(bars, words, at, 0, m_tune.beats);
            if (at != words.size()) fail("a bracket is closed that was never opened");
        }
    }

    // Reads the signs up to the closing bracket, or up to the end of the bar. Each gets an equal part
    // of `length`.
    void readShared(
        Bars& bars, const std::vector<std::string>& words, std::size_t& at, double begin, double length) {
        // Looks ahead to count the signs at this level, where a bracket counts as one. In a bar of
        // 4 beats, "c4 ( d4 e4 )" has 2 places of 2 beats; the bracket divides its own again, so
        // d4 begins at beat 2 and e4 at 3. A depth below 0 is the end of this bracket.
        int places = 0, depth = 0;
        for (std::size_t i = at; i < words.size() && depth >= 0; ++i) {
            if (words[i] == ")")
                --depth;
            else if (depth == 0)
                ++places;
            if (words[i] == "(") ++depth;
        }
        // An empty bracket has no places; the 1 avoids a division by zero.
        const double each = length / std::max(places, 1);
        for (; at < words.size() && words[at] != ")"; begin += each) {
            const std::string& word = words[at++];
            if (word == "(") {
                readShared(bars, words, at, begin, each);
                // The inner call stops at its closing bracket, which is stepped over here. If it
                // stopped at the end of the bar instead, the bracket is missing.
                if (at++ >= words.size()) fail("a bracket is never closed");
            } else if (word == "_")
                hold(bars, begin, each);
            else if (word != ".")
                bars.back().push_back(signFrom(word, begin, begin + each));
        }
    }

    // Makes the last note longer, so that it sounds into this bar.
    void hold(Bars& bars, double begin, double length) const {
        // Goes back over bars without notes to the last one that has any. In bars of 4 beats, a
        // "_" at the beginning of the next bar is at beat 4 as seen from the note's bar, so a note
        // that ends at 4 grows by the length of the sign.
        for (std::size_t back = 0; back < bars.size(); ++back) {
            std::vector<Sign>& bar = bars[bars.size() - 1 - back];
            if (bar.empty()) continue;
            const double here = begin + static_cast<double>(back) * m_tune.beats;
            // If a rest lies between, the note ended earlier and stays as it is. The tolerance is
            // for places such as thirds of a beat, which add up inexactly.
            if (std::abs(bar.back().end - here) < 1e-6) bar.back().end = here + length;
            return;
        }
    }

    Sign signFrom(const std::string& word, double begin, double end) const {
        Sign sign{begin, end, {}, Note::plain};
        std::string pitches = word;
        // The mark stands at the end of the word and holds for the whole chord: "c4+e4!" makes
        // both notes loud.
        if (pitches.back() == '!') sign.strength = Note::loud;
        if (pitches.back() == ',') sign.strength = Note::soft;
        if (sign.strength != Note::plain) pitches.pop_back();
        for (const std::string& pitch : split(pitches, '+')) sign.pitches.push_back(pitchFrom(pitch));
        return sign;
    }

    int pitchFrom(const std::string& text) const {
        int number = -1;
        const char* end = text.data() + text.size();
        // A word that is a number throughout is taken as the pitch itself, as with drums, whose
        // sounds have no note names.
        if (const auto [stop, error] = std::from_chars(text.data(), end, number);
            error == std::errc() && stop == end)
            return number;
        // The spaces stand for the black keys, so the place of a letter is its distance from c in
        // semitones: d is 2, f is 5 and b is 11.
        constexpr std::string_view names = "c d ef g a b";
        const std::size_t name = text.empty() ? names.npos : names.find(text[0]);
        std::size_t at = 1;
        int shift = 0;
        // Begins after the first letter, so in "bb3" the first b is the note and the second lowers
        // it.
        for (; at < text.size() && (text[at] == '#' || text[at] == 'b'); ++at)
            shift += text[at] == '#' ? 1 : -1;
        if (name == names.npos || text[0] == ' ' || at + 1 != text.size() || text[at] < '0' || text[at] > '9')
            fail(fmt::format("'{}' is no note", text));
        // c4 gives (4 + 1) * 12 + 0 = 60, and f#3 gives 48 + 5 + 1 = 54.
        return (text[at] - '0' + 1) * 12 + static_cast<int>(name) + shift;
    }

    void addBar(Track& track, const std::vector<Sign>& bar, double begin) const {
        for (const Sign& sign : bar)
            for (const int pitch : sign.pitches)
                track.notes.push_back(
                    {begin + swung(sign.begin), begin + swung(sign.end), pitch, sign.strength});
    }
    [[nodiscard]] double swung(double beat) const {
        // The small addition keeps a beat just below a whole number, such as 1.9999999, from
        // counting as the end of the beat before.
        const double inBeat = beat - std::floor(beat + 1e-6);
        // Moves just the middle of a beat: with a swing of 0.5, beat 1.5 becomes 1.75. Ends are
        // moved like beginnings, so a note that ends at 1.5 still meets the next one.
        return beat + (std::abs(inBeat - 0.5) < 1e-6 ? m_swing / 2 : 0);
    }

    std::string m_name;
    int m_line = 0;
    double m_swing = 0;
    // Without an "order" line, the tune is its part 'A', played once.
    std::vector<std::string> m_order{"A"};
    Tune m_tune;
    std::vector<Staff> m_staves;
};

}  // namespace

Tune readTune(std::string_view text, std::string_view name) { return TuneReader(text, name).tune(); }
