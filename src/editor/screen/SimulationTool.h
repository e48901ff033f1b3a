#pragma once

#include "levels/LevelConfiguration.h"

// How hard the open level is: what a casual player makes of it, beside what the levels' curve wants at its place. It lies over the
// chances.
class SimulationTool : public Tracked {
public:
    SimulationTool(const Desk& desk, LevelsDb& levels, LEMain& main, const LevelConfiguration& versions);

    void show();  // once a frame: the games go on meanwhile

private:
    void start();
    void showResults(const Simulation& simulation);

    const Desk& m_desk;
    LevelsDb& m_levels;
    LEMain& m_main;
    const LevelConfiguration& m_versions;
};
