#include "run/LevelRunner.h"

#include <benchmark/benchmark.h>

#include <algorithm>

namespace {

Level levelOf(int size, int moves) {
    Level level = Level::New({{EPieceType::DIAMOND_5, 5, 20}, {EPieceType::LINE_1_ROCKET_EITHER, 7, 20},
        {EPieceType::DIAMOND_9, 9, 30}});
    level.slots = CellGrid(static_cast<std::size_t>(size),
        std::vector<std::optional<Cell>>(static_cast<std::size_t>(size), Cell()));
    level.turnsMax = moves;
    level.goals = {{EPieceType::COIN, 1}};  // out of reach: all moves are played
    return level;
}

// The largest group, which is what the hint shows.
void tapHint(LevelRunner& runner) {
    const std::vector<Slot*>& hint = runner.board().hints().m_hintMove;
    if (!hint.empty()) runner.tap(hint[0]->x(), hint[0]->y());
}

void BoardStepAtRest(benchmark::State& state) {
    LevelRunner runner(levelOf(9, 30), 7);
    runner.settle();
    for (auto _ : state) runner.board().progress(1.0f / 60);
}
BENCHMARK(BoardStepAtRest);

// Only the board's part of each frame is timed, and only while something falls.
void BoardStepWhileFalling(benchmark::State& state) {
    LevelRunner runner(levelOf(9, 1'000'000), 7);
    runner.settle();
    for (auto _ : state) {
        if (runner.board().gravity().fallingBlocks() == 0) {
            state.PauseTiming();
            runner.settle();
            tapHint(runner);
            while (runner.board().gravity().fallingBlocks() == 0) runner.frame();
            state.ResumeTiming();
        }
        runner.frame();
    }
}
BENCHMARK(BoardStepWhileFalling);

void ReadAndBuildALevel(benchmark::State& state) {
    const std::string text = levelOf(9, 30).ToJson();
    for (auto _ : state) {
        LevelRunner runner(Level::FromJson(text), 7);
        benchmark::DoNotOptimize(runner.board().grid().slots().data());
    }
}
BENCHMARK(ReadAndBuildALevel)->Unit(benchmark::kMicrosecond);

void PlayThirtyMoves(benchmark::State& state) {
    const Level level = levelOf(9, 30);
    for (auto _ : state) {
        LevelRunner runner(level, 7);
        while (runner.result() == LevelRunner::Result::playing && runner.settle()) tapHint(runner);
    }
}
BENCHMARK(PlayThirtyMoves)->Unit(benchmark::kMillisecond);

}  // namespace
