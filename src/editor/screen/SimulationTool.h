#pragma once

#include "levels/LevelConfiguration.h"

// Shows how hard the open level is: how often a casual player wins it, and how often he should by its place
// on the levels' curve. The panel lies over the chances.
class SimulationTool : public Tracked {
public:
    SimulationTool(const Desk& desk, LevelsDb& levels, LEMain& main, const LevelConfiguration& versions);

    void show();  // called once a frame, because the games go on meanwhile

private:
    void start();
    void showResults(const Simulation& simulation);

    const Desk& m_desk;
    LevelsDb& m_levels;
    LEMain& m_main;
    const LevelConfiguration& m_versions;
};
