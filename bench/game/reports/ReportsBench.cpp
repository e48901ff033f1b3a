// How long a report holds up the frame that makes it. The rest of the work is done by the worker.

#include "GameStage.h"

#include "player/Purse.h"
#include "player/Reasons.h"

#include <benchmark/benchmark.h>

namespace {

// Reports that a player has bought lives. The back office never answers.
void tellTheBackOffice(benchmark::State& state) {
    GameStage stage({.servers = {{"backOffice", "http://127.0.0.1:9/api_v2/postEvents"}}});
    Purse& purse = stage.game().purse;
    const MoveReason reason{.why = Reasons::item, .product = "3", .price = 1, .amount = 7};
    for (auto _ : state) purse.OnMove({{WhiteboardPredefinedId::LIVES, 7}}, reason);
}
BENCHMARK(tellTheBackOffice)->Iterations(10'000);

}  // namespace
