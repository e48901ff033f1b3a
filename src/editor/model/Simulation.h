#pragma once

#include "run/Trial.h"

#include <atomic>
#include <mutex>
#include <thread>

// Plays a level many times as a casual player would, on the other cores, while somebody goes on
// drawing. Each game is the one that `curve` plays with the same number.
class Simulation {
public:
    struct Results {
        int games = 0, won = 0;
        int wonLater = 0;        // with the chances of players who have lost it
        int near = 0;            // lost games that a few moves more would have won
        int endless = 0;         // games that nobody can end
        int moves = 0;           // moves made in all games
        std::string fault = {};  // why the level can't be played
        std::string trap = {};   // why some players can't win it, however they play
    };
    static constexpr int fewMoves = 5;

    Simulation(Level level, int number, int games);  // the number decides what is unlocked
    ~Simulation() { stop(); }                        // waits for the taps that are being made
    Simulation(const Simulation&) = delete;
    Simulation& operator=(const Simulation&) = delete;

    void stop();
    [[nodiscard]] bool running() const { return m_players > 0; }
    [[nodiscard]] Results results() const;  // of the games until now
    [[nodiscard]] bool hasGoals() const { return m_level.goals && !m_level.goals->empty(); }

private:
    void play(const std::stop_token& stop);
    void lookForTrap();
    void add(const Trial& trial, bool near, const Trial& later);

    const Level m_level, m_later;
    const bool m_changesLater;
    const int m_number, m_games;
    std::atomic<int> m_next = 1, m_players = 0;
    mutable std::mutex m_mutex;
    Results m_results;
    std::vector<std::jthread> m_threads;
};
