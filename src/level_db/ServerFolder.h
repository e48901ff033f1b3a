#pragma once

#include "ContentPlace.h"

#include <set>

// A folder with all files that players' games fetch, made by a content build.
struct ServerFolder {
    Path built;   // the folder of the build
    Path record;  // content/published.json

    // Publishes all files that have changed: first the packs, then their numbers, so that no
    // game keeps old content under a new number. Returns a line about each numbered pack.
    //
    // Failures throw DataError. Players then keep what they have; just publish again. Nothing is
    // published when games would refuse one of the packs, or when somebody else has meanwhile published
    // another version of a changed one. Packs whose names are in `anyway` replace that version.
    [[nodiscard]] std::vector<std::string> publish(
        const ContentPlace& place, const std::set<std::string>& anyway = {}) const;
};
