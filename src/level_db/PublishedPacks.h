#pragma once

#include "data/Digest.h"
#include "data/Record.h"
#include "files/Files.h"

// The last pack of a name that players have been given, and its number. Games fetch a pack when its number is greater than theirs, so a
// number never stands for two contents.
struct PublishedPack {
    int number = 0;
    std::uint32_t crc = 0;  // of the whole pack; 0 where nobody knows it any more

    [[nodiscard]] bool is(std::span<const std::uint8_t> pack) const { return crc32(pack) == crc; }
    // The same one until the content changes.
    [[nodiscard]] int numberFor(std::span<const std::uint8_t> pack) const {
        return is(pack) ? number : number + 1;
    }
    RECORD(PublishedPack, number, crc)
};

// By the names of their files. They are kept in content/published.json: a program that is built later ships numbers by it which win over
// what older ones have fetched.
using PublishedPacks = FileMap<std::string, PublishedPack>;
PublishedPacks readPublishedPacks(
    const Path& file);  // none without the file; throws DataError for a broken one

// "levels_version.txt" has the number of "levels.zip". It is the last one of those in it, as in "0.0.1151".
Path numberFileOf(const Path& pack);
