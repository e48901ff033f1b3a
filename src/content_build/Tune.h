#pragma once

#include "data/Bytes.h"

// The notes of a .tune file as a MIDI file; see content/sounds/README.md.
struct Tune {
    Bytes midi;
    double seconds = 0;  // of one time round
    bool loop = false;
    std::string effects;
};
Tune readTune(std::string_view text, std::string_view name);  // throws DataError naming the line
