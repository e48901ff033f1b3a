#pragma once

#include "ContentPlace.h"

#include <set>

// All that players' games fetch, as a content build has laid it into one folder.
struct ServerFolder {
    Path built;   // the folder of the build
    Path record;  // content/published.json

    // Copies what has changed: packs first, then their numbers, so that nobody keeps old content
    // under a new number. Returns what became of each numbered pack.
    //
    // Throws DataError when something fails. Players then go on with what they have, and the next time makes
    // it good. Nothing at all is copied when games would refuse a pack, or when somebody else has published
    // other content of a changed one since; packs that `anyway` names replace that content.
    [[nodiscard]] std::vector<std::string> publish(
        const ContentPlace& place, const std::set<std::string>& anyway = {}) const;
};
