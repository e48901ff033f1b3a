#pragma once

#include "data/Bytes.h"

#include <list>

// The notes and settings of one instrument. Times are in seconds from the beginning; an earlier time counts
// as the beginning.
class MidiTrack {
public:
    explicit MidiTrack(int channel) : m_channel(channel) {}

    void begin(int program, int volume, int pan);
    void note(double begin, double end, int pitch, int strength);
    void control(double at, int controller, int value);

private:
    friend class MidiFile;
    // Events at the same time are written in this order.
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

// A MIDI file whose times are in milliseconds.
class MidiFile {
public:
    MidiTrack& addTrack(bool drums);  // the track keeps its address
    [[nodiscard]] Bytes written(double end) const;

private:
    std::list<MidiTrack> m_tracks;
    int m_freeChannel = 0;
};
