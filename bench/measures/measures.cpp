#include "LevelPlayer.h"
#include "board/BenchLevel.h"
#include "game/GameStage.h"
#include "render/Gl.h"
#include "start/Loader.h"
#include "support/Allocations.h"

#include <algorithm>
#include <cstring>
#include <fstream>
#include <vector>

#include <fmt/format.h>

namespace {

using Time = std::chrono::steady_clock;

struct Measure {
    const char* name;
    const char* what;
    double measured;
    double toReach;
};

double microsecondsSince(Time::time_point start) {
    return std::chrono::duration<double, std::micro>(Time::now() - start).count();
}

// The middle of many tries, each of so many calls: what else the machine does falls out.
double typical(int tries, int calls, const std::function<void()>& work) {
    std::vector<double> times;
    for (int i = 0; i < tries; ++i) {
        const auto start = Time::now();
        for (int call = 0; call < calls; ++call) work();
        times.push_back(microsecondsSince(start) / calls);
    }
    std::ranges::nth_element(times, times.begin() + tries / 2);
    return times[static_cast<std::size_t>(tries / 2)];
}

std::vector<Measure> boardMeasures() {
    const Level level = benchLevel(9, 30);
    const std::string text = level.ToJson();
    LevelRunner resting(level, 7);
    resting.settle();
    LevelRunner falling(benchLevel(9, 1'000'000), 7);

    std::vector<double> falls;
    for (int frame = 0; frame < 5'000; ++frame) {
        untilPiecesFall(falling);
        const auto start = Time::now();
        falling.frame();
        falls.push_back(microsecondsSince(start));
    }
    std::ranges::nth_element(falls, falls.begin() + 2'500);

    return {
        {"board_rest_us", "board step on a resting board",
            typical(100, 1'000, [&] { resting.board().progress(1.0f / 60); }), 1},
        {"board_fall_us", "board step while pieces fall", falls[2'500], 5},
        {"board_read_us", "reading a level and building its board",
            typical(100, 10, [&] { LevelRunner(Level::FromJson(text), 7); }), 300},
        {"level_headless_ms", "a whole level of 30 moves without a screen",
            typical(50, 1, [&] { playWhole(level); }) / 1'000, 8},
    };
}

double memoryInUse() {  // of this process, in megabytes; libraries lie in files and don't count
    std::ifstream status("/proc/self/status");
    for (std::string name; status >> name; status.ignore(100, '\n'))
        if (double kilobytes = 0; name == "RssAnon:" && status >> kilobytes) return kilobytes / 1e3;
    return 0;
}

constexpr ScreenSettings screen{.width = 960, .height = 540};

Engine::Options emptyWindow(const Path& folder) {
    setResourceFolder(Path(PROGRAM_FOLDER) / "resources");
    return {.settings = {.screen = screen}, .writable = folder, .offScreen = true};
}

int drawCalls = 0;

std::vector<Measure> gameMeasures() {
    double empty = 0;
    {
        const TemporaryFolder folder;
        Engine engine(emptyWindow(folder.path()));
        engine.frame(Driver::frame);
        empty = memoryInUse();
    }
    const auto start = Time::now();
    GameStage stage({.screen = screen, .wholeIsland = true});
    const double startTime = microsecondsSince(start) / 1'000;

    if (!stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular))
        throw std::runtime_error("the first level doesn't start");
    LevelPlayer(stage.driver).waitForBoard();
    stage.driver.wait(1);
    const double memory = memoryInUse();

    // Our own work alone: what draws is left out.
    unloadGl();
    gl.DrawElements = [](auto...) { ++drawCalls; };
    stage.engine.frame(Driver::frame);
    const std::size_t allocations = allocationCount();
    drawCalls = 0;
    stage.engine.frame(Driver::frame);
    const int calls = drawCalls;
    const auto allocated = static_cast<double>(allocationCount() - allocations);

    return {
        {"level_frame_us", "a frame of a level, without the rasteriser",
            typical(50, 5, [&] { stage.engine.frame(Driver::frame); }), 500},
        {"level_draw_calls", "its draw calls", static_cast<double>(calls), 20},
        {"level_allocations", "what it asks of the heap while the board rests", allocated, 0},
        {"start_ms", "from the start to the first screen", startTime, 1'000},
        {"level_memory_mb", "memory in a level, above an empty window", memory - empty, 100},
    };
}

}  // namespace

// measures           what the game takes, beside what it may take
// measures --json    the same as {"name": value}
int main(int argc, char** argv) {
    std::vector<Measure> measures = boardMeasures();
    std::ranges::move(gameMeasures(), std::back_inserter(measures));
    if (argc == 2 && std::strcmp(argv[1], "--json") == 0) {
        Json values = Json::object();
        for (const Measure& one : measures) values[one.name] = one.measured;
        fmt::print("{}\n", values.dump(2));
        return 0;
    }
    for (const Measure& one : measures)
        fmt::print("{:<20}{:>10.2f}  of {:>5}  {}\n", one.name, one.measured, one.toReach, one.what);
}
