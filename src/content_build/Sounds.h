#pragma once

#include "data/Bytes.h"
#include "files/Files.h"

#include <map>

struct BuiltSound {
    Bytes ogg;
    std::string group;
    bool loop = false;
};

// Makes every sound in content/sounds by its key; see the README there. What was made before is taken from `cache`.
std::map<std::string, BuiltSound> buildSounds(const Path& content, const Path& cache);

// The notes of a .tune file as a MIDI file; throws DataError naming the line.
struct Tune {
    Bytes midi;
    double seconds = 0;  // of one time round
    bool loop = false;
    std::string effects;
};
Tune readTune(std::string_view text, std::string_view name);
