#include "board/BenchLevel.h"

#include <benchmark/benchmark.h>

namespace {

// 0: a plain board, 1: a busy one.
Level levelFor(const benchmark::State& state, int moves) {
    return state.range(0) ? busyLevel(moves) : benchLevel(9, moves);
}

void BoardStepAtRest(benchmark::State& state) {
    LevelRunner runner(levelFor(state, 30), 7);
    runner.settle();
    for (auto _ : state) runner.board().progress(1.0f / 60);
}
BENCHMARK(BoardStepAtRest)->Arg(0)->Arg(1);

// Only the board's part of each frame is timed, and only while something falls.
void BoardStepWhileFalling(benchmark::State& state) {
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
BENCHMARK(BoardStepWhileFalling)->Arg(0)->Arg(1);

void ReadAndBuildALevel(benchmark::State& state) {
    const std::string text = levelFor(state, 30).ToJson();
    for (auto _ : state) {
        LevelRunner runner(Level::FromJson(text), 7);
        benchmark::DoNotOptimize(runner.board().grid().slots().data());
    }
}
BENCHMARK(ReadAndBuildALevel)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

void PlayThirtyMoves(benchmark::State& state) {
    const Level level = levelFor(state, 30);
    for (auto _ : state) playWhole(level);
}
BENCHMARK(PlayThirtyMoves)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

}  // namespace
