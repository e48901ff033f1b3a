#pragma once

#include "data/Bytes.h"

#include <list>

// What one instrument does, in seconds from the beginning. Anything earlier happens at the
// beginning.
class MidiTrack {
public:
    explicit MidiTrack(int channel) : m_channel(channel) {}

    void begin(int program, int volume, int pan);
    void note(double begin, double end, int pitch, int strength);
    void control(double at, int controller, int value);

private:
    friend class MidiFile;
    // Events of one moment go in this order.
    enum class Kind { setting, release, control, strike };
    struct Event {
        int tick;
        Kind kind;
        Bytes bytes;
    };
    void add(double at, Kind kind, int status, std::initializer_list<int> values);

    int m_channel;
    std::vector<Event> m_events;
};

// A MIDI file, in milliseconds.
class MidiFile {
public:
    MidiTrack& addTrack(bool drums);  // stays where it is
    [[nodiscard]] Bytes written(double end) const;

private:
    std::list<MidiTrack> m_tracks;
    int m_freeChannel = 0;
};
