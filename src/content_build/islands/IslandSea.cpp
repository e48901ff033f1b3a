#include "islands/IslandSea.h"

#include "common/Sources.h"
#include "islands/IslandRows.h"
#include "meta/SeaRenderer.h"
#include "pictures/Pages.h"
#include "time/Parallel.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <set>

namespace {

using Cells = std::set<std::pair<int, int>>;  // row, column

// The cells of the sea that a drawing hides completely.
Cells hiddenBy(const Drawing& drawing, const Picture& picture, Point at) {
    // The sea lies lower than the land, and is seen lower by this much.
    constexpr float lower = 0.433f * unit;
    constexpr int around = 3;  // hidden points around a cell, because the picture may be drawn smaller
    const glm::vec2 size = SeaRenderer::cell * unit;
    const Point corner =
        at - Point{drawing.pivot[0] * drawing.size[0], (1 - drawing.pivot[1]) * drawing.size[1] + lower};
    const auto isFull = [&](int left, int top, int right, int bottom) {
        if (left < 0 || top < 0 || right > picture.width || bottom > picture.height) return false;
        for (int y = top; y < bottom; ++y)
            for (int x = left; x < right; ++x)
                if (picture.rgba[static_cast<std::size_t>(y * picture.width + x) * 4 + 3] < 255) return false;
        return true;
    };
    const auto points = [&](float length) { return static_cast<int>(std::floor(length * drawing.scale)); };
    Cells cells;
    const auto first = [](float from, float cell) { return static_cast<int>(std::floor(from / cell)); };
    for (int y = first(-corner.down - drawing.size[1], size.y); y <= first(-corner.down, size.y); ++y)
        for (int x = first(corner.right, size.x); x <= first(corner.right + drawing.size[0], size.x); ++x) {
            const float left = static_cast<float>(x) * size.x - corner.right;
            const float top = static_cast<float>(-y - 1) * size.y - corner.down;
            if (isFull(points(left) - around, points(top) - around, points(left + size.x) + 1 + around,
                    points(top + size.y) + 1 + around))
                cells.emplace(y, x);
        }
    return cells;
}

struct Part {
    Point from;  // the upper left corner
    const Drawing* drawing;
    float down;
};

void replaceAll(std::string& text, std::string_view what, std::string_view by) {
    for (std::size_t at = 0; (at = text.find(what, at)) != text.npos; at += by.size())
        text.replace(at, what.size(), by);
}

// Prepares a drawing to be a part of another one: their ids must differ.
std::string inside(std::string svg, Point at, std::size_t number) {
    replaceAll(svg, "id=\"", fmt::format("id=\"p{}", number));
    replaceAll(svg, "#i", fmt::format("#p{}i", number));
    constexpr std::string_view begin = "<svg ";
    return fmt::format("<svg x=\"{}\" y=\"{}\" {}", at.right, at.down, svg.substr(begin.size()));
}

}  // namespace

Json cellsUnderLand(
    const IslandFile& island, const std::string& folder, const Drawings& drawings, const Path& cache) {
    std::vector<Cells> ofEach(island.areas.size());
    eachInParallel(ofEach.size(), [&](std::size_t i) {
        const Area& area = island.areas[i];
        const std::string name = folder + "ground-" + area.ground;
        const auto green = drawings.find(name), worn = drawings.find(name + "-worn");
        if (green == drawings.end() || worn == drawings.end()) return;
        const auto hidden = [&](const auto& found) {
            return hiddenBy(found->second, drawn(found->second, found->first, cache), seen(area.at));
        };
        std::ranges::set_intersection(hidden(green), hidden(worn), std::inserter(ofEach[i], ofEach[i].end()));
    });
    Cells all;
    for (Cells& cells : ofEach) all.merge(cells);
    Json runs = Json::array();
    for (auto cell = all.begin(); cell != all.end();) {
        const auto [row, first] = *cell;
        int end = first;
        while (cell != all.end() && *cell == std::pair(row, end)) {
            ++cell;
            ++end;
        }
        runs.push_back({{"row", row}, {"first", first}, {"end", end}});
    }
    return runs;
}

void joinShallows(const Path& content, const Path& cache, Drawings& drawings) {
    for (const auto& [number, island] : readIslands(content)) {
        const std::string name = drawingsOf(number) + "shallows";
        std::vector<Part> parts;
        for (const Area& area : island.areas) {
            const auto found = drawings.find(fmt::format("{}-{}", name, area.ground));
            if (found == drawings.end()) continue;
            const Drawing& drawing = found->second;
            const Point at = seen(area.at);
            const Point pivot{drawing.pivot[0] * drawing.size[0], (1 - drawing.pivot[1]) * drawing.size[1]};
            parts.push_back({at - pivot, &drawing, at.down});
        }
        if (parts.empty()) continue;
        std::ranges::stable_sort(parts, {}, &Part::down);  // nearer parts are drawn over farther ones
        // A clear border, because the points at a picture's edge are repeated beyond it.
        constexpr float margin = 20;
        Point low = parts.front().from, high = low;
        for (const auto& [from, drawing, down] : parts) {
            low = {std::min(low.right, from.right), std::min(low.down, from.down)};
            high = {std::max(high.right, from.right + drawing->size[0]),
                std::max(high.down, from.down + drawing->size[1])};
        }
        low = low - Point{margin, margin};
        const Point size = high + Point{margin, margin} - low;
        std::string svg = fmt::format(
            "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"{0}\" height=\"{1}\" viewBox=\"0 0 {0} {1}\">",
            size.right, size.down);
        for (std::size_t i = 0; i < parts.size(); ++i)
            svg += inside(readTextFile(cache / parts[i].drawing->svg).value_or(""), parts[i].from - low, i);
        svg += "</svg>";
        const Path place = placeFor(svg, ".svg", cache);
        if (!std::filesystem::exists(place)) replaceFile(place, svg);
        Drawing joined = *parts.front().drawing;
        joined.svg = place.filename();
        joined.size = {size.right, size.down};
        joined.pivot = {-low.right / size.right, 1 + low.down / size.down};
        drawings[name] = joined;
    }
}
