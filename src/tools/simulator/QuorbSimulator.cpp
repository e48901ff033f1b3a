/*
 * Plays games one after another on a board and measures how many taps and how much time they take.
 * Each frame either waits, taps the cell the solver has chosen, or ends the game. Ending a game
 * records its values, moves on to the next seed and asks the owner for a board through
 * `OnNextGame`. The run stops with a report once enough games are counted or no board arrives.
 */
#include "QuorbSimulator.h"

#include "Board.h"
#include "base/Log.h"
#include "scene/Scene.h"

#include <fmt/chrono.h>

namespace QuorbSim {

namespace {

std::string written(const Clock& clock, std::int64_t utcMilliseconds) {
    // `toLocal` has already applied the time zone, so `gmtime` must only split the value up;
    // `localtime` would shift it twice.
    return fmt::format(
        "{:%F %T}", fmt::gmtime(static_cast<std::time_t>(clock.toLocal(utcMilliseconds) / 1000)));
}

// Lines of the report: the least, the greatest and the average value. `ticks` is a factor for the values,
// because the report has times in ticks of 100 ns.
std::string lines(std::string_view name, const SimulationValue& value, double ticks) {
    // Without any games the lines show 0. Otherwise values keep two decimals: 12.346 becomes
    // 1234.6, then 1235, then 12.35.
    const bool any = value.amount > 0;
    const auto line = [&](std::string_view which, float number) {
        return fmt::format("{} {}: {}\n", name, which, any ? std::round(number * ticks * 100) / 100 : 0);
    };
    return line("min", value.min) + line("max", value.max) + line("average", value.avrg);
}

}  // namespace

bool QuorbSimulator::simulationDataUpdate(const GameSetup& setup) {
    if (m_runSimulation) return false;
    m_gameSetup = setup;
    // Replaces whatever `currenSeed` the caller has set.
    m_gameSetup.currenSeed = setup.seedStart;
    return true;
}

bool QuorbSimulator::startSimulation(Quorb::Board& board) {
    if (m_runSimulation) return false;
    m_board = board;
    m_simulationStartTime = scene().clock().utcMilliseconds();
    m_moves.Clear();
    m_times.Clear();
    m_stuck = 0;
    m_runSimulation = true;
    onGameStart();
    return true;
}

bool QuorbSimulator::stopSimulation() {
    if (!m_runSimulation) return false;
    // Cleared before `OnReport`, so that a listener can start the next simulation at once.
    m_runSimulation = false;
    m_board = nullptr;
    const std::string text = report();
    logInfo("{}", text);
    OnReport(text);
    return true;
}

void QuorbSimulator::onGameStart() {
    m_turn = m_inVain = 0;
    m_hintShownAt = -1;
    m_gameStartStamp = scene().clock().utcMilliseconds();
    GameSetup& setup = m_gameSetup;
    if (setup.seedStart == setup.seedEnd) return;
    ++setup.currenSeed;
    // `seedEnd` itself is never used: from 3 to 9, seed 8 is followed by 9 % 9 = 0, which is then
    // raised to 3. With `seedEnd` 0 the seed just keeps growing.
    if (setup.seedEnd != 0) setup.currenSeed %= setup.seedEnd;
    setup.currenSeed = std::max(setup.currenSeed, setup.seedStart);
}

void QuorbSimulator::onGameEnd() {
    m_moves.AddValue(static_cast<float>(m_turn));
    m_times.AddValue(static_cast<float>(scene().clock().utcMilliseconds() - m_gameStartStamp));
    // Lets the check after `OnNextGame` tell a new board from the old one.
    m_board = nullptr;
    if (m_moves.amount >= m_gameSetup.simulationMaximumGamesNumber) {
        stopSimulation();
        return;
    }
    onGameStart();
    OnNextGame(m_gameSetup.currenSeed);
    if (!m_board) stopSimulation();  // the owner hasn't given the next board
}

void QuorbSimulator::frame() {
    constexpr Seconds hintStays = 2;
    constexpr int patience = 20;  // after so many taps that move nothing, the next one wouldn't either
    if (!m_runSimulation || !m_board) return;
    if (m_board->IsGameFinished()) return onGameEnd();
    if (m_inVain >= patience) {
        // A stuck game counts towards the maximum as well.
        ++m_stuck;
        return onGameEnd();
    }
    if (!m_board->isSlotIdle()) {
        // The board is changing, so the solver must look again once it rests.
        m_hintShownAt = -1;
        return;
    }
    const Seconds now = scene().clock().real();
    if (m_hintShownAt < 0) {
        std::vector<GridPiece> solution;
        m_clickPoint = m_solver.solve(*m_board, solution);
        m_hintShownAt = now;
        std::vector<Slot*> shown;
        for (const GridPiece cell : solution) shown.push_back(m_board->grid().at(cell.x, cell.y));
        if (m_displayResults) m_board->draw().showHint(shown);
    }
    // The solution is kept while the hint shows; without hints the tap follows in the same frame.
    if (m_displayResults && now - m_hintShownAt < hintStays) return;
    m_hintShownAt = -1;
    ++m_turn;
    const int turns = m_board->turns().turnsMade();
    m_board->click(m_clickPoint);
    // The click may have cleared `m_board`, so it is checked again.
    m_inVain = m_board && m_board->turns().turnsMade() == turns && m_board->isSlotIdle() ? m_inVain + 1 : 0;
}

std::string QuorbSimulator::report() const {
    constexpr double ticksInMillisecond = 10'000;
    const Clock& clock = scene().clock();
    const std::int64_t end = clock.utcMilliseconds();
    const auto seconds = (end - m_simulationStartTime) / 1000;
    // Hours aren't wrapped into days; 3725 seconds give 01:02:05.
    return fmt::format("Simulation start: {}, end: {}\nTotal time: {:02}:{:02}:{:02}\ngamesNumber: {}\n",
               written(clock, m_simulationStartTime), written(clock, end), seconds / 3600, seconds / 60 % 60,
               seconds % 60, m_moves.amount) +
           lines("numberOfMoovesToSuccess", m_moves, 1) + lines("gameTime", m_times, ticksInMillisecond) +
           (m_stuck > 0 ? fmt::format("stuck: {}\n", m_stuck) : "");
}

}  // namespace QuorbSim
