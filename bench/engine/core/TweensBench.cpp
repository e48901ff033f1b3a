#include "time/Tweens.h"

#include <benchmark/benchmark.h>

namespace {

void updateTweens(benchmark::State& state) {
    Tweens tweens;
    float sum = 0;
    for (int i = 0; i < state.range(0); ++i)
        tweens.start({.over = 1e9, .loops = forever, .onUpdate = [&sum](float value) { sum += value; }});
    for (auto _ : state) tweens.update(1.0 / 60);
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(updateTweens)->Arg(500);

}  // namespace
