// What a report costs the frame in which something happens. The rest is the worker's.

#include "game/GameStage.h"

#include "player/Purse.h"

#include <benchmark/benchmark.h>

namespace {

// Somebody buys lives, with a back office that is never reached.
void tellTheBackOffice(benchmark::State& state) {
    GameStage stage({.servers = {{"backOffice", "http://127.0.0.1:9/api_v2/postEvents"}}});
    Purse& purse = stage.game().purse;
    const MoveReason reason{.why = Reasons::item, .product = "3", .price = 1, .amount = 7};
    for (auto _ : state) purse.OnMove({{WhiteboardPredefinedId::LIVES, 7}}, reason);
}
BENCHMARK(tellTheBackOffice)->Iterations(10'000);

}  // namespace
