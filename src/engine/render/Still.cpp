#include "render/Still.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>

namespace {

// Replaces each point by the mean of its neighbours up to `reach` before and behind it, along rows
// or columns.
void spread(
    const Bytes& from, Bytes& to, int lines, int length, std::size_t line, std::size_t step, int reach) {
    for (int i = 0; i < lines; ++i)
        for (std::size_t part = 0; part < 4; ++part) {
            const std::size_t first = static_cast<std::size_t>(i) * line + part;
            const auto at = [&](int place) {
                return first + static_cast<std::size_t>(std::clamp(place, 0, length - 1)) * step;
            };
            int sum = 0;
            for (int place = -reach; place <= reach; ++place) sum += from[at(place)];
            for (int place = 0; place < length; ++place) {
                to[at(place)] = static_cast<std::uint8_t>(sum / (2 * reach + 1));
                sum += from[at(place + reach + 1)] - from[at(place - reach)];
            }
        }
}

}  // namespace

// Blurs a picture. Two runs of a plain mean look almost like the blur of a lens.
Picture Still::softened(Picture picture) {
    constexpr int reach = 1;
    const auto row = static_cast<std::size_t>(picture.width) * 4;
    Bytes other(picture.rgba.size());
    for (int run = 0; run < 2; ++run) {
        spread(picture.rgba, other, picture.height, picture.width, row, 4, reach);
        spread(other, picture.rgba, picture.width, picture.height, 4, row, reach);
    }
    return picture;
}

Picture Still::shaded(Picture picture, const Colour& shade) {
    if (shade.a <= 0) return picture;
    const glm::vec2 half = glm::vec2(picture.width, picture.height) * 0.5f;
    auto point = picture.rgba.begin();
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x, ++point) {
            const float out = glm::length((glm::vec2(x, y) + 0.5f) / half - 1.f);  // 1 at the edges
            const float strength =
                shade.a * (out < 0.45f ? glm::mix(0.3f, 0.4f, out / 0.45f)
                                       : glm::mix(0.4f, 0.7f, std::min((out - 0.45f) / 0.55f, 1.f)));
            for (const float part : {shade.r, shade.g, shade.b}) {
                *point = static_cast<std::uint8_t>(
                    std::lround(glm::mix(static_cast<float>(*point), part * 255, strength)));
                ++point;
            }
        }
    return picture;
}
