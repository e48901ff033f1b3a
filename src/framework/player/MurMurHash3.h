#pragma once

#include "data/Digest.h"

// Turns a text into the number that stands for it in files of translations and in the player's state.
struct MurMurHash3 {
    static int GetHash(std::string_view text) { return static_cast<int>(murmur3(bytesOf(text), 564)); }
};
