#include "model/Simulation.h"
#include "OwnFolders.h"
#include "design/LevelPicture.h"

#include <gtest/gtest.h>

namespace {

Level shipped(const std::string& name) {
    return readLevelPicture(readTextFile(contentFolder() / "levels" / (name + ".level")).value(), name);
}

void waitFor(const std::function<bool()>& what) {
    while (!what()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

}  // namespace

TEST(Simulation, FindsOnAllCoresWhatOneGameAfterTheOtherFinds) {
    constexpr int games = 30, number = 44;
    Level level = shipped("crab");
    level.turnsMax -= 4;                                                // so that some games are lost
    level.init2Chance = level.emit2Chance = Level::New({}).emitChance;  // with these chances, more are lost
    int won = 0, wonLater = 0, moves = 0, near = 0;
    for (int seed = 1; seed <= games; ++seed) {
        const Trial trial = tryLevel(level, number, seed);
        won += trial.won();
        wonLater += tryLevel(withEasierTiles(level), number, seed).won();
        moves += trial.movesMade;
        Level longer = level;
        longer.turnsMax += Simulation::fewMoves;
        near += !trial.won() && tryLevel(longer, number, seed).won();
    }
    ASSERT_GT(near, 0);
    ASSERT_LT(wonLater, won);
    const Simulation simulation(level, number, games);
    waitFor([&] { return !simulation.running(); });
    const Simulation::Results results = simulation.results();
    EXPECT_EQ(results.games, games);
    EXPECT_EQ(results.won, won);
    EXPECT_EQ(results.wonLater, wonLater);
    EXPECT_EQ(results.near, near);
    EXPECT_EQ(results.moves, moves);
}

TEST(Simulation, StopsInTheMiddleAndKeepsWhatItHas) {
    constexpr int many = 1'000'000;
    Simulation simulation(shipped("crab"), 4, many);
    waitFor([&] { return simulation.results().games > 2; });
    simulation.stop();
    EXPECT_FALSE(simulation.running());
    EXPECT_LT(simulation.results().games, many);
}
