#include "OwnFolders.h"
#include "files/Files.h"
#include "render/Camera.h"
#include "render/Painter.h"
#include "render/ParticleSystem.h"
#include "render/SpriteRenderer.h"
#include "scene/Scene.h"
#include "support/Allocations.h"

#include <benchmark/benchmark.h>

namespace {

// Our own work for one frame. There is no window, so OpenGL is a table of functions that do nothing.
void drawSprites(benchmark::State& state) {
    Clock clock{Clock::Drive::byHand};
    Tweens tweens;
    Routines routines{clock};
    Scene scene{clock, tweens, routines};
    setResourceFolder(programFolder() / "resources");  // the painter reads its shaders there
    Painter painter;
    scene.create("MainCamera").add<Camera>();
    const auto page = std::make_shared<Texture>(Picture{64, 64, Bytes(64 * 64 * 4, 255)});
    const Asset<Sprite> sprite = std::make_shared<Sprite>(page, TextureArea(), glm::vec2(64, 64));
    SceneObject& board = scene.create("Board");
    for (int i = 0; i < state.range(0); ++i) {
        SceneObject& object = scene.create("Tile", &board);
        object.setLocalPosition({static_cast<float>(i % 50) * 0.2f - 5, static_cast<float>(i % 40) * 0.2f - 4,
            static_cast<float>(i % 90) * 0.01f + 1});
        object.add<SpriteRenderer>().setSprite(sprite);
    }
    const auto frame = [&] {
        clock.nextFrame(1.0 / 60);
        scene.frame();
        painter.draw(scene);
        scene.endFrame();
    };
    frame();
    frame();
    const std::size_t before = allocationCount();
    for (auto _ : state) frame();
    state.counters["calls"] = painter.counts().calls;
    state.counters["pieces"] = painter.counts().pieces;
    state.counters["allocations"] = static_cast<double>(allocationCount() - before);
}
BENCHMARK(drawSprites)->Arg(2000)->Unit(benchmark::kMicrosecond);

void moveAndDrawParticles(benchmark::State& state) {
    Clock clock{Clock::Drive::byHand};
    Tweens tweens;
    Routines routines{clock};
    Scene scene{clock, tweens, routines};
    setResourceFolder(programFolder() / "resources");  // the painter reads its shaders there
    Painter painter;
    scene.create("MainCamera").add<Camera>();
    auto& sparks = scene.create("Sparks").add<ParticleSystem>();
    sparks.setSettings({.loops = true,
        .rate = static_cast<float>(state.range(0)),
        .most = static_cast<int>(state.range(0)),
        .spin = 90,
        .colourOverLife = {{1, 1, 1, 1}, {1, 1, 1, 0}},
        .sizeOverLife = {0, 1, 0}});
    const auto frame = [&] {
        clock.nextFrame(1.0 / 60);
        scene.frame();
        painter.draw(scene);
        scene.endFrame();
    };
    for (int i = 0; i < 60; ++i) frame();
    for (auto _ : state) frame();
    state.counters["alive"] = static_cast<double>(sparks.count());
}
BENCHMARK(moveAndDrawParticles)->Arg(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
