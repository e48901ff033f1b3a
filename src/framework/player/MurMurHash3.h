#pragma once

#include "data/Digest.h"

// The number by which files of texts and the player's state know a text.
struct MurMurHash3 {
    static int GetHash(std::string_view text) { return static_cast<int>(murmur3(bytesOf(text), 564)); }
};
