#include "board/BenchLevel.h"

#include <benchmark/benchmark.h>

namespace {

void BoardStepAtRest(benchmark::State& state) {
    LevelRunner runner(benchLevel(9, 30), 7);
    runner.settle();
    for (auto _ : state) runner.board().progress(1.0f / 60);
}
BENCHMARK(BoardStepAtRest);

// Only the board's part of each frame is timed, and only while something falls.
void BoardStepWhileFalling(benchmark::State& state) {
    LevelRunner runner(benchLevel(9, 1'000'000), 7);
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
BENCHMARK(BoardStepWhileFalling);

void ReadAndBuildALevel(benchmark::State& state) {
    const std::string text = benchLevel(9, 30).ToJson();
    for (auto _ : state) {
        LevelRunner runner(Level::FromJson(text), 7);
        benchmark::DoNotOptimize(runner.board().grid().slots().data());
    }
}
BENCHMARK(ReadAndBuildALevel)->Unit(benchmark::kMicrosecond);

void PlayThirtyMoves(benchmark::State& state) {
    const Level level = benchLevel(9, 30);
    for (auto _ : state) playWhole(level);
}
BENCHMARK(PlayThirtyMoves)->Unit(benchmark::kMillisecond);

}  // namespace
