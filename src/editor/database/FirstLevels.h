#pragma once

#include "LevelsDb.h"

// Brings the levels that the game ships to a server that has none: when the editor starts, or as
// soon as the server lets it in.
class FirstLevels {
public:
    // On a server of the editor's own, the levels are brought again if the first start was cut
    // short. What others keep on theirs is left alone.
    FirstLevels(LevelsDb& levels, bool ownServer, Path shipped)
        : m_levels(levels), m_ownServer(ownServer), m_shipped(std::move(shipped)) {}

    bool bring();   // false when levels are still lacking
    void follow();  // once a frame: brings them when the server has begun to answer

private:
    [[nodiscard]] bool areLacking() const;

    LevelsDb& m_levels;
    const bool m_ownServer;
    const Path m_shipped;
    std::string m_lastSaid;  // by the server, to the monitor
};
