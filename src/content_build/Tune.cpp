#include "Tune.h"

#include "Sources.h"
#include "text/Text.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

constexpr int ticksPerBeat = 480;

// Times are in beats from the beginning of their bar, later of the tune.
struct Note {
    double begin, end;
    std::vector<int> pitches;
    int strength;
};

struct Part {
    std::vector<std::vector<Note>> bars;
};

struct Track {
    int program = 0, volume = 100, pan = 64;
    bool drums = false;
    std::map<std::string, Part> parts;
};

class TuneReader {
public:
    TuneReader(std::string_view text, std::string_view name) : m_name(name) {
        for (const std::string& line : splitLines(text)) {
            ++m_line;
            readLine(std::string(trim(std::string_view(line).substr(0, line.find("//")))));
        }
        if (m_tracks.empty()) fail("has no track");
    }

    Tune tune() const {
        double length = 0;
        std::vector<std::pair<double, std::string>> begins;
        for (const std::string& part : m_order) {
            begins.emplace_back(length, part);
            std::size_t bars = 0;
            for (const Track& track : m_tracks)
                if (const auto found = track.parts.find(part); found != track.parts.end())
                    bars = std::max(bars, found->second.bars.size());
            length += static_cast<double>(bars) * m_beats;
        }
        Tune result;
        result.seconds = length * 60 / m_tempo;
        result.loop = m_loop;
        result.effects = m_effects;
        result.midi = midi(begins, length);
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
        const auto number = [&](std::size_t i, double otherwise) {
            if (i >= words.size()) return otherwise;
            const std::optional<double> given = numberFrom<double>(words[i]);
            if (!given) fail(fmt::format("'{}' is no number", words[i]));
            return *given;
        };
        if (first == "tempo")
            m_tempo = number(1, 100);
        else if (first == "beats")
            m_beats = number(1, 4);
        else if (first == "swing")
            m_swing = number(1, 0);
        else if (first == "order")
            m_order.assign(words.begin() + 1, words.end());
        else if (first == "loop")
            m_loop = true;
        else if (first == "then")
            m_effects = line.substr(first.size());
        else if (first == "track") {
            if (words.size() < 3) fail("a track has a name and a program");
            Track track;
            track.drums = words[2] == "drums";
            track.program = track.drums ? 0 : static_cast<int>(number(2, 0));
            track.volume = static_cast<int>(number(3, 100));
            track.pan = static_cast<int>(number(4, 64));
            m_tracks.push_back(track);
        } else if (line.find('|') != line.npos) {
            if (m_tracks.empty()) fail("these notes belong to no track");
            readBars(m_tracks.back().parts[first], line.substr(line.find('|') + 1));
        } else
            fail(fmt::format("'{}' is nothing that a tune has", first));
    }

    void readBars(Part& part, std::string text) {
        text = replaceEach(replaceEach(text, "(", " ( "), ")", " ) ");
        for (const std::string& bar : split(text, '|')) {
            const std::vector<std::string> words = wordsOf(bar);
            if (words.empty()) continue;
            std::size_t at = 0;
            part.bars.emplace_back();
            readShared(part, words, at, 0, m_beats);
            if (at != words.size()) fail("a bracket is closed that was never opened");
        }
    }

    // Up to the closing bracket or the end; what stands there shares the time equally.
    void readShared(
        Part& part, const std::vector<std::string>& words, std::size_t& at, double begin, double length) {
        int places = 0, depth = 0;
        for (std::size_t i = at; i < words.size() && depth >= 0; ++i) {
            if (words[i] == ")")
                --depth;
            else if (depth == 0)
                ++places;
            if (words[i] == "(") ++depth;
        }
        const double each = length / std::max(places, 1);
        for (; at < words.size() && words[at] != ")"; begin += each) {
            const std::string& word = words[at++];
            if (word == "(") {
                readShared(part, words, at, begin, each);
                if (at++ >= words.size()) fail("a bracket is never closed");
            } else if (word == "_")
                hold(part, begin, each);
            else if (word != ".")
                part.bars.back().push_back(noteFrom(word, begin, begin + each));
        }
    }

    // A note held over the bar line becomes longer than its bar.
    void hold(Part& part, double begin, double length) const {
        for (std::size_t bars = 0; bars < part.bars.size(); ++bars) {
            std::vector<Note>& bar = part.bars[part.bars.size() - 1 - bars];
            if (bar.empty()) continue;
            const double here = begin + static_cast<double>(bars) * m_beats;
            if (std::abs(bar.back().end - here) < 1e-6) bar.back().end = here + length;
            return;
        }
    }

    Note noteFrom(const std::string& word, double begin, double end) const {
        Note note{begin, end, {}, 88};
        std::string pitches = word;
        if (pitches.back() == '!') note.strength = 112;
        if (pitches.back() == ',') note.strength = 60;
        if (note.strength != 88) pitches.pop_back();
        for (const std::string& pitch : split(pitches, '+')) note.pitches.push_back(pitchFrom(pitch));
        return note;
    }

    int pitchFrom(const std::string& text) const {
        int number = -1;
        const char* end = text.data() + text.size();
        if (const auto [stop, error] = std::from_chars(text.data(), end, number);
            error == std::errc() && stop == end)
            return number;
        constexpr std::string_view names = "c d ef g a b";
        const std::size_t name = text.empty() ? names.npos : names.find(text[0]);
        std::size_t at = 1;
        int shift = 0;
        for (; at < text.size() && (text[at] == '#' || text[at] == 'b'); ++at)
            shift += text[at] == '#' ? 1 : -1;
        if (name == names.npos || text[0] == ' ' || at + 1 != text.size() || text[at] < '0' || text[at] > '9')
            fail(fmt::format("'{}' is no note", text));
        return (text[at] - '0' + 1) * 12 + static_cast<int>(name) + shift;
    }

    [[nodiscard]] int tick(double beat) const {
        const double inBeat = beat - std::floor(beat + 1e-6);
        const double late = std::abs(inBeat - 0.5) < 1e-6 ? m_swing / 2 : 0;
        return static_cast<int>(std::lround((beat + late) * ticksPerBeat));
    }

    [[nodiscard]] Bytes midi(const std::vector<std::pair<double, std::string>>& begins, double length) const {
        struct Event {
            int tick, order;
            Bytes bytes;
        };
        std::vector<Event> events;
        const auto add = [&](int at, int order, std::initializer_list<int> bytes) {
            Bytes raw;
            for (const int byte : bytes) raw.push_back(static_cast<std::uint8_t>(byte));
            events.push_back({at, order, raw});
        };
        const int perBeat = static_cast<int>(std::lround(60e6 / m_tempo));
        add(0, 0, {0xFF, 0x51, 3, perBeat >> 16, perBeat >> 8, perBeat});
        int free = 0;
        for (const Track& track : m_tracks) {
            if (free == 9) ++free;  // that of the drums
            const int channel = track.drums ? 9 : free++;
            if (channel > 15) fail("more tracks than a MIDI file has channels");
            if (!track.drums) add(0, 1, {0xC0 | channel, track.program});
            add(0, 1, {0xB0 | channel, 7, track.volume});
            add(0, 1, {0xB0 | channel, 10, track.pan});
            for (int round = 0; round < (m_loop ? 2 : 1); ++round)
                for (std::size_t i = 0; i < begins.size(); ++i) {
                    const auto found = track.parts.find(begins[i].second);
                    if (found == track.parts.end() || found->second.bars.empty()) continue;
                    const double end = i + 1 < begins.size() ? begins[i + 1].first : length;
                    double bar = begins[i].first;
                    for (std::size_t at = 0; bar < end - 1e-6; ++at, bar += m_beats)
                        for (const Note& note : found->second.bars[at % found->second.bars.size()])
                            for (const int pitch : note.pitches) {
                                const double from = bar + note.begin + round * length;
                                add(tick(from), 3, {0x90 | channel, pitch, note.strength});
                                add(std::max(tick(bar + note.end + round * length) - 4, tick(from) + 1), 2,
                                    {0x80 | channel, pitch, 0});
                            }
                }
        }
        std::ranges::stable_sort(
            events, {}, [](const Event& event) { return std::pair(event.tick, event.order); });

        ByteWriter track;
        const auto writeLength = [&](int value) {
            for (int shift = 21; shift >= 0; shift -= 7)
                if (shift == 0 || value >> shift)
                    track.u8(static_cast<std::uint8_t>((value >> shift & 0x7F) | (shift ? 0x80 : 0)));
        };
        int now = 0;
        for (const Event& event : events) {
            writeLength(event.tick - now);
            now = event.tick;
            track.bytes(event.bytes);
        }
        for (const int byte : {0, 0xFF, 0x2F, 0}) track.u8(static_cast<std::uint8_t>(byte));

        ByteWriter file;  // its numbers have the highest byte first
        const auto big = [&](std::uint32_t value, int bytes) {
            while (bytes-- > 0) file.u8(static_cast<std::uint8_t>(value >> 8 * bytes));
        };
        file.bytes(bytesOf("MThd"));
        big(6, 4), big(0, 2), big(1, 2), big(ticksPerBeat, 2);
        file.bytes(bytesOf("MTrk"));
        big(static_cast<std::uint32_t>(track.written().size()), 4);
        file.bytes(track.written());
        return file.take();
    }

    std::string m_name;
    int m_line = 0;
    double m_tempo = 100, m_beats = 4, m_swing = 0;
    std::vector<std::string> m_order{"A"};
    bool m_loop = false;
    std::string m_effects;
    std::vector<Track> m_tracks;
};

}  // namespace

Tune readTune(std::string_view text, std::string_view name) { return TuneReader(text, name).tune(); }
