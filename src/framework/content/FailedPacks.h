#pragma once

#include "content/ContentServices.h"

#include <map>

// Packs that couldn't be had or used, by their place on the server: nobody is to pay for the same download again and again, so
// they aren't asked for by themselves on the same day. Who can't keep this note can't keep a pack either.
class FailedPacks {
public:
    explicit FailedPacks(const ContentServices& services);  // of earlier runs, too
    [[nodiscard]] bool contains(const std::string& place) const { return m_times.contains(place); }
    bool add(const std::string& place);
    bool save() const;  // false on a full disk

private:
    const ContentServices& m_services;
    std::map<std::string, std::int64_t> m_times;  // in milliseconds since 1970
};
