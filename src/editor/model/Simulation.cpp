#include "model/Simulation.h"

#include "run/Trap.h"

#include <algorithm>

Simulation::Simulation(Level level, int number, int games)
    : m_level(std::move(level)),
      m_later(withEasierTiles(m_level)),
      m_changesLater(m_later.ToJson() != m_level.ToJson()),
      m_number(number),
      m_games(games) {
    const int others = static_cast<int>(std::thread::hardware_concurrency()) - 1;
    m_players = std::clamp(others, 1, std::max(games, 1));
    for (int i = m_players; i > 0; --i)
        m_threads.emplace_back([this](const std::stop_token& stop) {
            play(stop);
            --m_players;
        });
}

void Simulation::stop() {
    for (std::jthread& thread : m_threads) thread.request_stop();
    m_threads.clear();
}

Simulation::Results Simulation::results() const {
    const std::scoped_lock lock(m_mutex);
    return m_results;
}

void Simulation::play(const std::stop_token& stop) {
    const TrialPlayer player = [&stop](Quorb::Board& board) {
        return [&stop, choose = casually(board)] { return stop.stop_requested() ? nullptr : choose(); };
    };
    Level longer = m_level;
    longer.turnsMax += fewMoves;
    for (int seed = 0; (seed = m_next++) <= m_games;) try {
            if (seed == 1) lookForTrap();
            const Trial trial = tryLevel(m_level, m_number, seed, player);
            const bool lost = trial.result == LevelRunner::Result::lost;
            const bool near = lost && tryLevel(longer, m_number, seed, player).won();
            const Trial later = m_changesLater ? tryLevel(m_later, m_number, seed, player) : trial;
            if (stop.stop_requested()) return;
            add(trial, near, later);
        } catch (const std::exception& error) {
            const std::scoped_lock lock(m_mutex);
            m_results.fault = error.what();
            return;
        }
}

void Simulation::lookForTrap() {
    std::string trap = trapIn(m_level);
    const std::scoped_lock lock(m_mutex);
    m_results.trap = std::move(trap);
}

void Simulation::add(const Trial& trial, bool near, const Trial& later) {
    const std::scoped_lock lock(m_mutex);
    ++m_results.games;
    m_results.won += trial.won();
    m_results.near += near;
    m_results.wonLater += later.won();
    constexpr auto endless = LevelRunner::Result::playing;
    m_results.endless += trial.result == endless || later.result == endless;
    m_results.moves += trial.movesMade;
}
