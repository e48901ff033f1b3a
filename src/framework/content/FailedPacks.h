#pragma once

#include "content/ContentServices.h"
#include "data/Record.h"

#include <map>

// Packs that couldn't be had or used, by their place on the server: nobody is to pay for the same download again and again, so
// they aren't asked for by themselves on the same day. Who can't keep this note can't keep a pack either.
class FailedPacks {
public:
    explicit FailedPacks(const ContentServices& services);  // of earlier runs, too
    [[nodiscard]] bool contains(const std::string& place) const { return m_failures.contains(place); }
    // The server has no such pack, or another one than the program needs. Where it only failed to send it, whoever needs the pack
    // to go on playing may ask again at any time.
    [[nodiscard]] bool isOfNoUse(const std::string& place) const;
    bool add(const std::string& place, bool isOfNoUse);
    bool save() const;  // false on a full disk

private:
    struct Failure {
        std::int64_t time = 0;  // in milliseconds since 1970
        bool isOfNoUse = false;
        RECORD(Failure, time, isOfNoUse)
    };
    const ContentServices& m_services;
    std::map<std::string, Failure> m_failures;
};
