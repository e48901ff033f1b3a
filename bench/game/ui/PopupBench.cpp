#include "game/GameStage.h"

#include "content/AssetManager.h"
#include "render/Gl.h"

#include <benchmark/benchmark.h>

namespace {

// From the request to the end of the first frame that shows the popup, without the
// rasteriser: the functions that draw are empty. With `read` it includes reading the
// popup's template, as when it is opened for the first time.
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
