/*
 * Turns the pictures of non-repeating drawings whose names start with "island" into rectangles
 * around the pivot. The drawings are listed first, then handled in parallel, each thread filling
 * its own entry of the result.
 */
#include "pictures/Silhouettes.h"

#include "pictures/FilledParts.h"
#include "pictures/Pages.h"
#include "time/Parallel.h"

namespace {

Silhouette silhouetteOf(const Drawing& drawing, const Picture& picture) {
    // The pivot is a fraction of the size, its height counted from the bottom: size 100 by 200
    // with pivot 0.5, 0.25 gives left -50 and top -150.
    const float left = -drawing.pivot[0] * drawing.size[0], top = -(1 - drawing.pivot[1]) * drawing.size[1];
    std::vector<std::array<int, 4>> parts = filledParts(picture);
    // A picture without filled parts counts as one full rectangle, so no silhouette is empty.
    if (parts.empty()) parts.push_back({0, 0, picture.width, picture.height});
    Silhouette filled;
    for (const auto& part : parts) {
        const auto length = [&](int side) { return static_cast<float>(part[side]) / drawing.scale; };
        filled.push_back({left + length(0), top + length(1), length(2), length(3)});
    }
    return filled;
}

}  // namespace

std::map<std::string, Silhouette> readSilhouettes(const Path& content, const Path& cache) {
    std::map<std::string, Silhouette> all;
    if (!std::filesystem::exists(content / "drawings/island")) return all;
    const std::map<std::string, Drawing> drawings = readDrawings(content, cache);
    std::vector<std::pair<const std::string*, const Drawing*>> list;
    for (const auto& [name, drawing] : drawings)
        if (name.starts_with("island") && !drawing.repeat) {
            // The pointers stay valid because the map of drawings outlives the threads.
            list.emplace_back(&name, &drawing);
            // Makes room for the result, because the threads below must not change the map.
            all.try_emplace(name);
        }
    eachInParallel(list.size(), [&](std::size_t i) {
        const auto [name, drawing] = list[i];
        all.at(*name) = silhouetteOf(*drawing, drawn(*drawing, *name, cache));
    });
    return all;
}
