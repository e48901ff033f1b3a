#pragma once

#include "design/Level.h"
#include "run/LevelRunner.h"

#include <functional>

// One played game of a level, and what the level's author wants to know of it.
struct Trial {
    LevelRunner::Result result = LevelRunner::Result::playing;  // still playing: the board never came to rest
    int movesLeft = 0;
    int movesMade = 0;
    int taps = 0;
    int waited = 0;  // taps after which the goals needed at most two more pieces
    int explosions = 0;
    int longestChain = 0;
    std::vector<Goal> missing;     // the pieces that the goals still needed at the end
    std::vector<EPieceType> pays;  // power-ups that went off in the show after the win

    [[nodiscard]] bool won() const { return result == LevelRunner::Result::won; }
    // Whether the game was over while more than 60 % of the moves were left. Then the first taps decided it,
    // and the player had nothing to do.
    [[nodiscard]] bool isOverEarly() const;
    [[nodiscard]] int allMissing() const;
};

// Makes a player for a board. The player says each time which slot to tap; null when there is none.
using TrialPlayer = std::function<std::function<Slot*()>(Quorb::Board&)>;
std::function<Slot*()> casually(Quorb::Board& board);
// Plays like `casually`, but doesn't know the level's pieces yet.
std::function<Slot*()> casuallyAndNew(Quorb::Board& board);

// Plays the level once. The same seed brings the same game.
Trial tryLevel(const Level& level, int number, int seed, const TrialPlayer& player = casually);

// The level as it is for players who have lost it often.
Level withEasierTiles(Level level);
// The level as it is for players who would find it too easy.
Level withHarderTiles(Level level);

// Lets a casual player play up to `games` games. Empty if he wins one; otherwise the pieces that he still
// missed at the end of the last game.
std::vector<Goal> missingAfter(int games, const Level& level, int number);
// The goals that can't be reached, because neither the board nor its new pieces bring enough for them. Empty
// for a sound level.
std::vector<Goal> outOfReach(Level level);
