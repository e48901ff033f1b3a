#pragma once

#include "content/ContentServices.h"
#include "data/Record.h"

#include <map>

// Packs that couldn't be fetched or used, by their place on the server. For a day the game doesn't ask for
// them by itself, so that nobody pays for the same download again and again. A device that can't save this
// list can't save a pack either.
class FailedPacks {
public:
    explicit FailedPacks(const ContentServices& services);  // reads the failures of earlier runs
    [[nodiscard]] bool contains(const std::string& place) const { return m_failures.contains(place); }
    // Whether another try is useless: the server has no such pack, or another one than the program needs. If
    // only the transfer failed, a player who needs the pack may ask for it again at any time.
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
