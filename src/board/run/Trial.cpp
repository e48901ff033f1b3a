#include "run/Trial.h"

#include "run/CasualPlayer.h"

namespace {

std::vector<Goal> openGoals(Quorb::Board& board) {
    std::vector<Goal> open;
    for (const Quorb::Goal& goal : board.goals())
        if (!goal.reached()) open.push_back({goal.type, goal.count.Value() - goal.currentAmount.Value()});
    return open;
}

int sum(const std::vector<Goal>& goals) {
    int all = 0;
    for (const Goal& goal : goals) all += goal.count;
    return all;
}

}  // namespace

bool Trial::isOverEarly() const {
    constexpr int most = 60;
    return result != LevelRunner::Result::playing && movesLeft * 100 > most * (movesLeft + movesMade);
}

int Trial::allMissing() const { return sum(missing); }

std::function<Slot*()> casually(Quorb::Board& board) {
    return [player = CasualPlayer(board)]() mutable { return player.choose(); };
}

std::function<Slot*()> casuallyAndNew(Quorb::Board& board) {
    return
        [player = CasualPlayer(board, GreedyPlayer::Knows::goalsOnly)]() mutable { return player.choose(); };
}

Trial tryLevel(const Level& level, int number, int seed, const TrialPlayer& player) {
    constexpr int mostTaps = 400;  // the game is stopped after so many taps, since it might never end
    constexpr int few = 2;
    LevelRunner runner(level, seed, number);
    const std::function<Slot*()> choose = player(runner.board());
    Trial trial;
    while (trial.taps < mostTaps && runner.settle()) {
        const Slot* const slot = choose();
        if (!slot) break;
        runner.tap(slot->x(), slot->y());
        ++trial.taps;
        trial.waited += sum(openGoals(runner.board())) <= few;
    }
    trial.result = runner.result();
    trial.movesLeft = runner.board().turns().GetTurnsLeft();
    trial.movesMade = runner.board().turns().turnsMade();
    trial.explosions = runner.explosions();
    trial.longestChain = runner.longestChain();
    trial.missing = openGoals(runner.board());
    Ending& ending = runner.board().ending();
    trial.pays = ending.GetWinQuorbPieces();
    trial.pays.insert(
        trial.pays.end(), ending.GetWinPowerUpTypes().begin(), ending.GetWinPowerUpTypes().end());
    return trial;
}

Level withEasierTiles(Level level) {
    if (level.init2Chance) level.initChance = level.init2Chance;
    if (level.emit2Chance) level.emitChance = level.emit2Chance;
    if (level.max2Chance) level.maxChance = level.max2Chance;
    return level;
}

Level withHarderTiles(Level level) {
    if (!level.init3Chance || !level.emit3Chance || !level.max3Chance)
        return level;  // the hard set counts only if all three lists are there
    level.initChance = level.init3Chance;
    level.emitChance = level.emit3Chance;
    level.maxChance = level.max3Chance;
    return level;
}

std::vector<Goal> missingAfter(int games, const Level& level, int number) {
    Trial trial;
    if (level.seed > 0) trial = tryLevel(level, number, level.seed);  // players get no other seed
    for (int seed = 1; seed <= games && !trial.won(); ++seed) trial = tryLevel(level, number, seed);
    return trial.won() ? std::vector<Goal>() : trial.missing;
}

std::vector<Goal> outOfReach(Level level) {
    // Gives the player many moves and several games, since he may get stuck in one by bad luck.
    constexpr int plenty = 300, games = 5;
    constexpr int lateLevel = 100;  // all pieces are unlocked there
    level.turnsMax = plenty;
    return missingAfter(games, level, lateLevel);
}
