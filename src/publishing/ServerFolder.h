#pragma once

#include "ContentPlace.h"
#include "PublishedPacks.h"

#include <set>

// A folder with all files that players' games fetch, made by a content build.
struct ServerFolder {
    Path built;                              // the folder of the build
    Path record;                             // content/published.json
    std::vector<OtherBranch> branches = {};  // the likeliest first

    // The server's file that names the oldest program which may still be played. While it is empty, all may.
    static constexpr const char* leastProgram = "android_app_version.txt";

    struct Outcome {
        std::vector<std::string> packs;  // a line about each numbered pack
        std::vector<std::string> kept;   // a line about each one that has changed and still can't go out
        std::set<std::string> lacking;   // branches without whose changes some of these can't go out
    };
    // Publishes all files that have changed: first the packs, then their numbers, so that no game keeps old
    // content under a new number. Files without a number go before anybody looks which numbers players have:
    // they may take minutes, in which somebody else publishes.
    //
    // A pack doesn't go out when it has fewer levels than players have, or when somebody else has meanwhile
    // published another version of it. The pack with the name `anyway` replaces that version.
    //
    // Failures throw DataError. Players then keep what they have; just publish again.
    [[nodiscard]] Outcome publish(const ContentPlace& place, std::string_view anyway = {}) const;
};
