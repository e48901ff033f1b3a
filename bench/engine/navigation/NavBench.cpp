#include "navigation/NavMesh.h"

#include <benchmark/benchmark.h>

#include <cmath>

namespace {

// A round island of the largest size that the game has.
std::vector<NavTriangle> island() {
    constexpr int parts = 64;
    constexpr float radius = 130, part = 6.2831853f / parts;
    const auto rim = [](int i) {
        const float angle = static_cast<float>(i) * part;
        return glm::vec3(radius * std::sin(angle), 0, radius * std::cos(angle));
    };
    std::vector<NavTriangle> ground;
    for (int i = 0; i < parts; ++i) ground.push_back({{0, 0, 0}, rim(i), rim(i + 1)});
    return ground;
}

void buildIsland(benchmark::State& state) {
    for (auto _ : state) NavMesh().update(island());
}
BENCHMARK(buildIsland)->Unit(benchmark::kMillisecond);

void updateOneHouse(benchmark::State& state) {
    NavMesh mesh;
    std::vector<NavTriangle> ground = island();
    mesh.update(ground);
    ground.push_back({{5, 2, 5}, {5, 2, 9}, {9, 2, 5}});
    for (auto _ : state) {
        ground.back().a.y += 0.01f;
        mesh.update(ground);
    }
}
BENCHMARK(updateOneHouse)->Unit(benchmark::kMillisecond);

}  // namespace
