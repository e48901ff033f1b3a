#pragma once

#include "level/Level.h"
#include "run/LevelRunner.h"

#include <functional>

// One played game of a level, and what the level's author wants to know of it.
struct Trial {
    LevelRunner::Result result = LevelRunner::Result::playing;  // still playing: the board never came to rest
    int movesLeft = 0;
    int movesMade = 0;
    int taps = 0;
    int waited = 0;  // taps while no more than two pieces were missing
    int explosions = 0;
    int longestChain = 0;
    std::vector<Goal> missing;     // what the goals still asked for at the end
    std::vector<EPieceType> pays;  // power-ups that went off in the feast after a won game

    [[nodiscard]] bool won() const { return result == LevelRunner::Result::won; }
    // The game was over while more than six of ten moves were left: a first tap decided it, and
    // nobody had to play.
    [[nodiscard]] bool isOverEarly() const;
    [[nodiscard]] int allMissing() const;
};

// A player: looks at a board first, and then says each time which slot to tap; null when there is none.
using TrialPlayer = std::function<std::function<Slot*()>(Quorb::Board&)>;
std::function<Slot*()> casually(Quorb::Board& board);
// Plays like `casually`, but has never met the level's pieces.
std::function<Slot*()> casuallyAndNew(Quorb::Board& board);

// The same seed brings the same game.
Trial tryLevel(const Level& level, int number, int seed, const TrialPlayer& player = casually);

// The level as players get it who have lost it often.
Level withEasierTiles(Level level);
// The level as players get it for whom it would be too easy.
Level withHarderTiles(Level level);

// What a casual player still misses after the last of so many games when he wins none. Empty as
// soon as he wins one.
std::vector<Goal> missingAfter(int games, const Level& level, int number);
// What a level asks for although its board and its drops never give it, so that nobody can win. Empty for a
// sound one.
std::vector<Goal> outOfReach(Level level);
