#pragma once

#include "run/Trial.h"

#include <atomic>
#include <mutex>
#include <thread>

// Plays a level many times as a casual player would. It uses the other cores, so the user can go on editing.
// Each game goes exactly like the game with the same number in the program `curve`.
class Simulation {
public:
    struct Results {
        int games = 0, won = 0;
        int wonLater = 0;        // games won with the chances for players who have lost the level
        int near = 0;            // lost games that a few moves more would have won
        int endless = 0;         // games that nobody can end
        int moves = 0;           // moves made in all games
        std::string fault = {};  // why the level can't be played
        std::string trap = {};   // why some players can't win it, however they play
    };
    static constexpr int fewMoves = 5;

    Simulation(Level level, int number, int games);  // the level's number decides which pieces are unlocked
    ~Simulation() { stop(); }                        // waits for the running moves
    Simulation(const Simulation&) = delete;
    Simulation& operator=(const Simulation&) = delete;

    void stop();
    [[nodiscard]] bool running() const { return m_players > 0; }
    [[nodiscard]] Results results() const;  // results of the games so far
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
