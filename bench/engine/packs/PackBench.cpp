#include "packs/Pack.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

// Measures a pack with as many keys as all packs of the game together, a drawn page, and one text that is
// asked for again and again.
namespace {

Path packOnDisk() {
    static const Path path = [] {
        PackWriter writer;
        for (int i = 0; i < 5000; ++i)
            writer.add(fmt::format("Assets/Bundles/popup/Popup{}/Regular", i), "template",
                fmt::format("{{ \"name\": \"Popup{}\", \"at\": [0, {}, 0] }}", i, i));
        // Round tiles with a shade, as the content build draws them.
        constexpr int side = 2048, tile = 128;
        Picture page{side, side, Bytes(std::size_t{side} * side * 4)};
        for (int y = 0; y < side; ++y)
            for (int x = 0; x < side; ++x) {
                const int dx = x % tile - tile / 2, dy = y % tile - tile / 2;
                if (dx * dx + dy * dy > tile * tile / 5) continue;
                std::uint8_t* point = &page.rgba[(std::size_t{side} * static_cast<std::size_t>(y) +
                                                     static_cast<std::size_t>(x)) *
                                                 4];
                point[0] = static_cast<std::uint8_t>(x / tile * 15),
                point[1] = static_cast<std::uint8_t>(120 - dy);
                point[2] = static_cast<std::uint8_t>(y / tile * 15);
                point[3] = 255;
            }
        writer.add("page", page);
        const Path file = std::filesystem::temp_directory_path() / "quorb-bench.uab";
        replaceFile(file, writer.finish());
        return file;
    }();
    return path;
}

void openPack(benchmark::State& state) {
    const Path path = packOnDisk();
    for (auto _ : state) benchmark::DoNotOptimize(Pack::open(path));
}
BENCHMARK(openPack)->Unit(benchmark::kMillisecond);

void askForText(benchmark::State& state) {
    const std::shared_ptr<Pack> pack = Pack::open(packOnDisk());
    const std::string key = "Assets/Bundles/popup/Popup777/Regular";
    for (auto _ : state) benchmark::DoNotOptimize(pack->text(key));
}
BENCHMARK(askForText)->Unit(benchmark::kNanosecond);

void readPicture(benchmark::State& state) {
    const std::shared_ptr<Pack> pack = Pack::open(packOnDisk());
    for (auto _ : state) benchmark::DoNotOptimize(pack->picture("page"));
}
BENCHMARK(readPicture)->Unit(benchmark::kMillisecond);

}  // namespace
