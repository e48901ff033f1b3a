#pragma once

#include "data/Digest.h"
#include "data/Record.h"
#include "files/Files.h"

// The pack that players were last given under a name. Their games fetch a pack when its number is
// greater than theirs, so no number ever stands for two contents.
struct PublishedPack {
    int number = 0;
    std::uint32_t crc = 0;  // the pack's checksum; 0: unknown

    [[nodiscard]] bool is(std::span<const std::uint8_t> pack) const { return crc32(pack) == crc; }
    // The number for this content: the same until it changes, then the next one.
    [[nodiscard]] int numberFor(std::span<const std::uint8_t> pack) const {
        return is(pack) ? number : number + 1;
    }
    RECORD(PublishedPack, number, crc)
};

// Packs by the names of their files. `content/published.json` keeps them, and a build takes its
// numbers from there: what comes with a new program wins over what older ones have fetched.
using PublishedPacks = FileMap<std::string, PublishedPack>;
// Empty without the file; a broken one throws DataError.
PublishedPacks readPublishedPacks(const Path& file);

// The number of "levels.zip" stands in "levels_version.txt": "42". It may have others before it,
// which never change: "0.0.1151".
Path numberFileOf(const Path& pack);
