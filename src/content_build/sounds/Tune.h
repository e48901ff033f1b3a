#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Times are in beats from the beginning of the tune.
struct Note {
    static constexpr int soft = 60, plain = 88, loud = 112;
    double begin = 0, end = 0;
    int pitch = 0, strength = plain;
};

struct Track {
    int program = 0, volume = 100, pan = 64;
    bool drums = false;
    double varies = 0;  // the share of its soft notes that the player changes each time
    std::vector<Note> notes = {};
};

// The content of a .tune file, with its parts in the order in which they are played;
// see content/sounds/README.md.
struct Tune {
    double tempo = 100, beats = 4;
    double feel = 0, linger = 0;
    bool loop = false;
    std::optional<double> loudness;
    std::string effects;

    double length = 0;             // in beats
    std::vector<double> partEnds;  // in beats
    std::vector<Track> tracks;
};

Tune readTune(std::string_view text, std::string_view name);  // throws DataError, which names the line
