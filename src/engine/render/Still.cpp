#include "render/Still.h"

#include <algorithm>

namespace {

// Each point becomes the mean of those up to `reach` before and behind it, along rows or columns.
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

// Two runs of a plain mean come close to a lens.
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
