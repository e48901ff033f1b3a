#pragma once

#include "LevelsDb.h"

// Copies the levels that come with the game to a server that has none. This happens when the editor starts,
// or as soon as the server lets it in.
class FirstLevels {
public:
    // If the server is the editor's own, the levels are copied again when the first time was interrupted. On
    // other servers, existing levels are never changed.
    FirstLevels(LevelsDb& levels, bool ownServer, Path shipped)
        : m_levels(levels), m_ownServer(ownServer), m_shipped(std::move(shipped)) {}

    bool bring();   // false while levels are still missing
    void follow();  // called once a frame: copies the levels when the server begins to answer

private:
    [[nodiscard]] bool areLacking() const;

    LevelsDb& m_levels;
    const bool m_ownServer;
    const Path m_shipped;
    std::string m_lastSaid;  // the last message of the server
};
