/*
 * Collects notes and settings as MIDI events with times in ticks, and writes them as a file with a
 * single track. Each MidiTrack keeps its own events in the order of the calls; MidiFile hands out
 * the channels, then merges and sorts all events, and stores each time as the wait since the event
 * before.
 */
#include "sounds/Midi.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int ticksPerSecond = 1000, drumChannel = 9, usualDrums = 0;

int tickAt(double seconds) { return std::max(static_cast<int>(std::lround(seconds * ticksPerSecond)), 0); }

}  // namespace

void MidiTrack::add(double at, Kind kind, int status, std::initializer_list<int> values) {
    // The low half of the status byte carries the channel.
    Event& event =
        m_events.emplace_back(Event{tickAt(at), kind, {static_cast<std::uint8_t>(status | m_channel)}});
    for (const int value : values)
        event.bytes.push_back(static_cast<std::uint8_t>(std::clamp(value, 0, 127)));
}

// On the drum channel the given program is ignored.
void MidiTrack::begin(int program, int volume, int pan) {
    add(0, Kind::setting, 0xC0, {m_channel == drumChannel ? usualDrums : program});
    add(0, Kind::setting, 0xB0, {7, volume});
    add(0, Kind::setting, 0xB0, {10, pan});
}

void MidiTrack::note(double begin, double end, int pitch, int strength) {
    add(begin, Kind::strike, 0x90, {pitch, strength});
    // A note lasts at least 2 ms. At equal ticks a release is sorted before a strike, so a note
    // without length would be released first and keep sounding.
    add(std::max(end, begin + 0.002), Kind::release, 0x80, {pitch, 0});
}

void MidiTrack::control(double at, int controller, int value) {
    add(at, Kind::control, 0xB0, {controller, value});
}

MidiTrack& MidiFile::addTrack(bool drums) {
    // Melodic tracks skip the drum channel, which all drum tracks share.
    if (m_freeChannel == drumChannel) ++m_freeChannel;
    return m_tracks.emplace_back(drums ? drumChannel : m_freeChannel++);
}

Bytes MidiFile::written(double end) const {
    std::vector<MidiTrack::Event> events;
    for (const MidiTrack& track : m_tracks)
        events.insert(events.end(), track.m_events.begin(), track.m_events.end());
    // Being stable, the sort keeps events of equal time and kind in the order they were added.
    std::ranges::stable_sort(
        events, {}, [](const MidiTrack::Event& event) { return std::pair(event.tick, event.kind); });

    ByteWriter notes;
    int now = 0;
    const auto waitUntil = [&](int tick) {
        const int wait = std::max(tick - now, 0);
        // Waits take 7 bits per byte, highest first, with the top bit set on all but the last: 200
        // becomes 0x81 0x48. A wait of 0 still needs its one byte.
        for (int shift = 21; shift >= 0; shift -= 7)
            if (shift == 0 || wait >> shift)
                notes.u8(static_cast<std::uint8_t>((wait >> shift & 0x7F) | (shift ? 0x80 : 0)));
        now = std::max(now, tick);
    };
    // The first array begins with its own wait of 0; the ending has none, because waitUntil writes
    // it.
    constexpr std::uint8_t secondPerBeat[] = {0, 0xFF, 0x51, 3, 0x0F, 0x42, 0x40}, ending[] = {0xFF, 0x2F, 0};
    notes.bytes(secondPerBeat);
    for (const MidiTrack::Event& event : events) {
        waitUntil(event.tick);
        notes.bytes(event.bytes);
    }
    waitUntil(tickAt(end));
    notes.bytes(ending);

    ByteWriter file;  // its numbers have the highest byte first
    const auto big = [&](std::size_t value, int bytes) {
        while (bytes-- > 0) file.u8(static_cast<std::uint8_t>(value >> 8 * bytes));
    };
    file.bytes(bytesOf("MThd"));
    big(6, 4);
    big(0, 2);
    big(1, 2);
    // This field counts ticks per beat, and a beat lasts one second here.
    big(ticksPerSecond, 2);
    file.bytes(bytesOf("MTrk"));
    big(notes.written().size(), 4);
    file.bytes(notes.written());
    return file.take();
}
