#pragma once

#include "level/Level.h"
#include "run/LevelRunner.h"

#include <functional>

// One game of somebody, and what a level's author wants to know of it.
struct Trial {
    LevelRunner::Result result = LevelRunner::Result::playing;  // still playing: the board never came to rest
    int movesLeft = 0;
    int movesMade = 0;
    int taps = 0;
    int waited = 0;  // taps while no more than two pieces were missing
    int explosions = 0;
    int longestChain = 0;
    std::vector<Goal> missing;     // what the goals still asked for at the end
    std::vector<EPieceType> pays;  // power-ups that went off in the feast of a won one

    [[nodiscard]] bool won() const { return result == LevelRunner::Result::won; }
    // Over while more than six of ten moves were left: a first tap decided it, and nobody had to play.
    [[nodiscard]] bool isOverEarly() const;
    [[nodiscard]] int allMissing() const;
};

// Who plays: looks at a board first, and then says each time where to tap; none when there is nothing.
using TrialPlayer = std::function<std::function<Slot*()>(Quorb::Board&)>;
std::function<Slot*()> casually(Quorb::Board& board);
std::function<Slot*()> casuallyAndNew(Quorb::Board& board);  // has never met the level's pieces

// The same seed brings the same game.
Trial tryLevel(const Level& level, int number, int seed, const TrialPlayer& player = casually);

// As those play it who have lost it often.
Level withEasierTiles(Level level);
// As those get it to whom it would be too easy.
Level withHarderTiles(Level level);

// What a casual player misses at the end of the last of so many games when he wins none. Empty as soon as he wins one.
std::vector<Goal> missingAfter(int games, const Level& level, int number);
// What a level asks for although its board and its drops never give it, so that nobody can win. Empty for a sound one.
std::vector<Goal> outOfReach(Level level);
