#pragma once

#include "SimpleSolver.h"
#include "SimulationValue.h"
#include "base/Event.h"
#include "scene/ComponentType.h"
#include "time/Clock.h"

namespace QuorbSim {

struct GameSetup {
    int seedStart = 0, seedEnd = 9, currenSeed = 0;
    int simulationMaximumGamesNumber = 1000;
};

// Lets a drawn level play itself: whenever the board rests, the simulator taps what its solver says. Its
// owner starts it and gives it a new board for each game:
//
//     simulator.OnNextGame.connect(stage, [&](int seed) { simulator.continueWith(boardWith(seed)); });
//     simulator.startSimulation(board);
//
// When all games are played, the log says how they went.
class QuorbSimulator : public Component {
public:
    bool m_displayResults = false;  // shows each group for a while before it is tapped
    Event<int> OnNextGame;          // has the seed of the next game
    Event<const std::string&> OnReport;

    // While games are being played, `startSimulation` and `simulationDataUpdate` do nothing and return false.
    bool startSimulation(Quorb::Board& board);
    bool stopSimulation();  // false when no games are being played
    bool simulationDataUpdate(const GameSetup& setup);
    void continueWith(Quorb::Board& board) { m_board = board; }

    [[nodiscard]] const GameSetup& setup() const { return m_gameSetup; }
    [[nodiscard]] bool running() const { return m_runSimulation; }

protected:
    void frame() override;

private:
    void onGameStart();
    void onGameEnd();
    [[nodiscard]] std::string report() const;

    SimpleSolver m_solver;
    GameSetup m_gameSetup;
    bool m_runSimulation = false;
    Ref<Quorb::Board> m_board;
    int m_turn = 0, m_inVain = 0;  // taps in this game, and taps since something has moved
    int m_stuck = 0;               // games that ended because no tap moved anything
    Seconds m_hintShownAt = -1;    // below 0: the board hasn't rested since the last tap
    Vec2 m_clickPoint;
    std::int64_t m_simulationStartTime = 0, m_gameStartStamp = 0;  // UTC, in milliseconds
    SimulationValue m_moves, m_times;
};

}  // namespace QuorbSim
