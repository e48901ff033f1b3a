#include "device/CrashReports.h"
#include "player/Whiteboard.h"

#include <benchmark/benchmark.h>

#include <thread>

namespace {

using namespace std::chrono_literals;

// The state of somebody who has played for years.
struct OldPlayer {
    OldPlayer() {
        std::filesystem::create_directories(folder);
        for (int i = 0; i < 2000; ++i) board.SetKeyValue("Q" + std::to_string(110010 + i) + "S", i);
        board.Save();
    }
    ~OldPlayer() { removeAll(folder); }
    Path folder = std::filesystem::temp_directory_path() / "quorb-bench-state";
    LocalCrashReports reports{folder / "crashes.log"};
    Whiteboard board{folder, reports};
};

void saveState(benchmark::State& state) {
    OldPlayer player;
    const WhiteboardEntry coins = player.board.GetData(WhiteboardPredefinedId::COINS);
    for ([[maybe_unused]] auto _ : state) {
        coins->add(1);
        player.board.Save();
        state.PauseTiming();
        std::this_thread::sleep_for(20ms);  // lets the disk finish the last save
        state.ResumeTiming();
    }
}
BENCHMARK(saveState)->Unit(benchmark::kMicrosecond)->Iterations(100)->UseRealTime();

void loadState(benchmark::State& state) {
    OldPlayer player;
    for ([[maybe_unused]] auto _ : state) {
        Whiteboard next(player.folder, player.reports);
        benchmark::DoNotOptimize(next.Load());
    }
}
BENCHMARK(loadState)->Unit(benchmark::kMicrosecond);

void readValue(benchmark::State& state) {
    OldPlayer player;
    const WhiteboardEntry coins = player.board.GetData(WhiteboardPredefinedId::COINS);
    for ([[maybe_unused]] auto _ : state) benchmark::DoNotOptimize(coins->Value());
}
BENCHMARK(readValue);

}  // namespace
