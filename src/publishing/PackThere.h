#pragma once

#include "ContentPlace.h"

// What players get of a pack at the moment.
struct PackThere {
    std::optional<Bytes> content;
    // None if there is no file with the number: so a pack is taken back. -1 if games would take the number in
    // it for a mistake, or if it is empty, as after a copy that broke off.
    std::optional<int> number;
};

// `known` is a number that players have had before: games don't believe one that is far above.
PackThere packAt(const ContentPlace& place, const Path& pack, int known);

// How many levels a zip has, without those of events. 0 if it is no zip of levels.
std::size_t levelCountIn(const Bytes& zip);
