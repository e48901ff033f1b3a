#include "board/BenchLevel.h"

#include <benchmark/benchmark.h>

namespace {

// The benchmark's argument is 0 for a plain board, 1 for a busy one.
Level levelFor(const benchmark::State& state, int moves) {
    return state.range(0) ? busyLevel(moves) : benchLevel(9, moves);
}

void boardStepAtRest(benchmark::State& state) {
    LevelRunner runner(levelFor(state, 30), 7);
    runner.settle();
    for (auto _ : state) runner.board().progress(1.0f / 60);
}
BENCHMARK(boardStepAtRest)->Arg(0)->Arg(1);

// Only the board's part of each frame is timed, and only while something falls.
void boardStepWhileFalling(benchmark::State& state) {
    LevelRunner runner(levelFor(state, 1'000'000), 7);
    runner.settle();
    for (auto _ : state) {
        if (runner.board().gravity().fallingBlocks() == 0) {
            state.PauseTiming();
            untilPiecesFall(runner);
            state.ResumeTiming();
        }
        runner.frame();
    }
}
BENCHMARK(boardStepWhileFalling)->Arg(0)->Arg(1);

void readAndBuildALevel(benchmark::State& state) {
    const std::string text = levelFor(state, 30).ToJson();
    for (auto _ : state) {
        LevelRunner runner(Level::FromJson(text), 7);
        benchmark::DoNotOptimize(runner.board().grid().slots().data());
    }
}
BENCHMARK(readAndBuildALevel)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

void playThirtyMoves(benchmark::State& state) {
    const Level level = levelFor(state, 30);
    for (auto _ : state) playWhole(level);
}
BENCHMARK(playThirtyMoves)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

}  // namespace
