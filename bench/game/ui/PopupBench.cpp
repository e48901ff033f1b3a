#include "GameStage.h"

#include "content/AssetManager.h"
#include "render/Gl.h"

#include <benchmark/benchmark.h>

namespace {

// Measures the time from the request for a popup to the end of the first frame that shows it. The functions
// that draw are empty, so the rasteriser doesn't count. With `read`, the popup's template is read each time,
// as when the popup is opened for the first time.
void openPopup(benchmark::State& state) {
    const bool read = state.range(0) != 0;
    GameStage stage;
    unloadGl();
    AssetManager& assets = stage.game().assetManager;
    for (auto _ : state) {
        SceneObject* popup = assets.OpenPopup("Assets/Bundles/popup/Reward2");
        stage.engine.frame(Driver::frame);
        state.PauseTiming();
        assets.ClosePopup(popup->name(), *popup);
        stage.engine.frame(Driver::frame);
        if (read) assets.dropUnused();
        state.ResumeTiming();
    }
}
BENCHMARK(openPopup)->ArgName("read")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
