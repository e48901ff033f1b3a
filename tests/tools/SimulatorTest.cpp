// The solver's measure of groups, and levels that play themselves.

#include "LevelStage.h"

#include "QuorbSimulator.h"
#include "design/LevelPicture.h"
#include "run/LevelRunner.h"

#include <gmock/gmock.h>

namespace {

using QuorbSim::GridPiece;
using testing::HasSubstr;

// Reads the cells as a level, lets the board settle and returns the pieces of the group that the
// solver picks. The head of the level is the same each time, so only the cells make a difference.
std::vector<GridPiece> solved(const std::string& cells) {
    LevelRunner runner(
        readLevelPicture("moves 9\ntiles RGBYPO\ncollect 9 BALL_RED\nboard\n" + cells, "test"), 1);
    runner.settle();
    std::vector<GridPiece> solution;
    QuorbSim::SimpleSolver().solve(runner.board(), solution);
    return solution;
}

TEST(SimpleSolver, TakesTheLargestGroupAndTheFirstOfTwoAlike) {
    // Cells are counted from the first row that is drawn.
    EXPECT_EQ(solved(" R  G  B  B\n"
                     " G  R  B  R\n"
                     " Y  Y  G  R\n")
                  .size(),
        3);
    // Red, blue and yellow have two pieces each, so size decides nothing and the reds in the first
    // corner are taken.
    EXPECT_EQ(solved(" R  R  B  B\n"
                     " G  Y  Y  P\n")
                  .front(),
        (GridPiece{0, 0}));
}

TEST(SimpleSolver, MeasuresAGroupThatWindsAlongARingOnlyInPart) {
    const std::vector<GridPiece> found = solved(" R  R  R  G\n"
                                                " B  Y  R  P\n"
                                                " R  R  R  B\n"
                                                " Y  P  G  Y\n");
    // Seven reds hang together, three in the first row, one in the second and three in the third.
    // Only six are found, and {0, 2} is the one left out.
    EXPECT_EQ(found.size(), 6);
    EXPECT_EQ(found.front(), (GridPiece{0, 0}));
    EXPECT_EQ(std::ranges::find(found, GridPiece{0, 2}), found.end());
}

TEST(QuorbSimulator, PlaysAllItsGamesAndThenTellsHowTheyWent) {
    const Level level = readLevelPicture(
        "moves 6\ntiles RGB\ncollect 5 BALL_RED\nboard\n R  R  B  B\n G  G  R  R\n B  B  G  G\n", "test");
    LevelStage stage(level, {.seed = 1});
    auto& simulator = stage.engine.scene.create("Simulator").add<QuorbSim::QuorbSimulator>();
    EXPECT_TRUE(
        simulator.simulationDataUpdate({.seedStart = 2, .seedEnd = 5, .simulationMaximumGamesNumber = 3}));
    std::vector<int> seeds;
    std::string report;
    simulator.OnReport.connect([&](const std::string& text) { report = text; });
    // The simulator asks here for each further game and goes on with the board that it gets
    // through continueWith.
    simulator.OnNextGame.connect([&](int seed) {
        seeds.push_back(seed);
        simulator.continueWith(stage.restart(level, seed));
    });
    stage.settle();
    EXPECT_TRUE(simulator.startSimulation(stage.board()));
    // While games are running, neither a second start nor new settings are taken.
    EXPECT_FALSE(simulator.startSimulation(stage.board()));
    EXPECT_FALSE(simulator.simulationDataUpdate({}));
    stage.driver.waitFor(
        "the last game", [&] { return !simulator.running(); }, 600);
    // Three games but two seeds, since the first game is played on the board given to
    // startSimulation.
    EXPECT_THAT(seeds, testing::ElementsAre(4, 2));
    EXPECT_THAT(report, HasSubstr("gamesNumber: 3\nnumberOfMoovesToSuccess min: "));
    EXPECT_THAT(report, HasSubstr("gameTime average: "));
}

TEST(SimulationValue, CountsEachValueAlike) {
    SimulationValue value;
    for (const float each : {10.f, 20.f, 60.f}) value.AddValue(each);
    // 90 / 3 = 30. Averaging each value with the average so far would give 10, 15 and then 37.5.
    EXPECT_FLOAT_EQ(value.avrg, 30);
    value.Clear();
    value.AddValue(5);
    // A minimum that Clear had set to 0 would stay 0 here; the first value after it has to count
    // as the smallest.
    EXPECT_FLOAT_EQ(value.min, 5);
}

}  // namespace
