#pragma once

#include "ContentPlace.h"

#include <set>

// What a content build has laid into its folder `server` comes to where players fetch it.
struct ServerFolder {
    Path built;   // that folder
    Path record;  // content/published.json

    // Copies what has changed, each pack under a number above those that it ever had: packs first, numbers last, so that nobody keeps old
    // content under a new number. Returns what became of each numbered pack.
    //
    // Throws DataError when something goes wrong; whatever is there by then, players go on with what they have, and the next time makes it
    // good. Nothing is copied when games would refuse it, or when somebody else has published other content of a changed pack since;
    // `anyway` names packs that go out all the same.
    [[nodiscard]] std::vector<std::string> publish(
        const ContentPlace& place, const std::set<std::string>& anyway = {}) const;
};
