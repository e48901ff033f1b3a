// How long the link to the game server works in each frame, while it sends the state of somebody who has
// played for years.

#include "GameServer.h"
#include "TemporaryFolder.h"

#include "device/CrashReports.h"
#include "net/GameDataCopy.h"
#include "net/ServerConnect.h"
#include "time/Worker.h"
#include "web/Web.h"

#include <benchmark/benchmark.h>

#include <ctime>
#include <thread>

namespace {

using namespace std::chrono_literals;

double processorTime() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);  // counts the time of this thread alone
    return double(now.tv_sec) * 1e6 + double(now.tv_nsec) / 1e3;
}

void sendState(benchmark::State& state) {
    TemporaryFolder folder;
    LocalCrashReports reports{folder.path() / "crashes.log"};
    Whiteboard board{folder.path(), reports};
    for (int i = 0; i < 2000; ++i) board.SetKeyValue("Q" + std::to_string(110010 + i) + "S", i);
    GameServer server;
    Clock clock;
    Web web{clock};
    Worker worker{clock};
    Routines routines{clock};
    Quorb::ServerConnect link(web, worker, routines, clock, {.url = server.url(), .installId = "bench"});
    const auto took = [](auto&& work) {
        const double before = processorTime();
        work();
        return processorTime() - before;
    };
    double asking = 0, longest = 0;
    const auto send = [&] {
        asking += took([&] {
            Protocol::RequestSetGameData copy;
            copy.data = gameDataOf(board, "bench");
            link.sendRequest(std::move(copy));
        });
        while (link.IsSendingData()) {
            std::this_thread::sleep_for(4ms);
            clock.nextFrame();
            longest = std::max(longest, took([&] {
                web.update();
                routines.update();
                routines.endOfFrame();
            }));
        }
    };
    send();  // signs in
    asking = longest = 0;
    for ([[maybe_unused]] auto _ : state) send();
    state.counters["copying, us"] = asking / double(state.iterations());
    state.counters["longest frame after it, us"] = longest;
}
BENCHMARK(sendState)->Unit(benchmark::kMillisecond)->Iterations(10);

}  // namespace
