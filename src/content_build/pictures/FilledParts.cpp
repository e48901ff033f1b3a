#include "pictures/FilledParts.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr int smallest = 80;      // the whole of a smaller picture is drawn quickly anyway
constexpr double worthIt = 0.88;  // parts are used only if they fill less than this share of the picture

using Part = std::array<int, 4>;

// How closely the parts fit the picture, in points.
struct Fit {
    explicit Fit(float scale) : stripHeight(std::clamp(static_cast<int>(16 * scale / usualScale), 4, 16)) {}
    int stripHeight;                      // strips of less height fit more closely, but need more triangles
    int widestGap = stripHeight * 7 / 4;  // a wider gap in a strip separates two parts
    int sameEdge = stripHeight * 5 / 8;   // parts of two strips are joined if their edges differ by less
};

// Finds the parts that aren't clear in a strip of the picture, from left to right.
std::vector<Part> partsOf(const Picture& picture, int top, int height, int widestGap) {
    std::vector<Part> parts;
    const auto clear = [&](int x) {
        for (int y = top; y < top + height; ++y) {
            const auto point = static_cast<std::size_t>(y) * static_cast<std::size_t>(picture.width) +
                               static_cast<std::size_t>(x);
            if (picture.rgba[point * 4 + 3] > 0) return false;
        }
        return true;
    };
    for (int x = 0; x < picture.width; ++x) {
        if (clear(x)) continue;
        if (parts.empty() || x - (parts.back()[0] + parts.back()[2]) > widestGap)
            parts.push_back({x, top, 1, height});
        else
            parts.back()[2] = x + 1 - parts.back()[0];
    }
    for (Part& part : parts) {  // adds one point on both sides, for smooth edges
        const int right = std::min(part[0] + part[2] + 1, picture.width);
        part[0] = std::max(part[0] - 1, 0);
        part[2] = right - part[0];
    }
    return parts;
}

}  // namespace

std::vector<Part> filledParts(const Picture& picture, float scale) {
    if (picture.width < smallest || picture.height < smallest) return {};
    const Fit fit(scale);
    std::vector<Part> all;
    for (int top = 0; top < picture.height; top += fit.stripHeight)
        for (const Part& part :
            partsOf(picture, top, std::min(fit.stripHeight, picture.height - top), fit.widestGap)) {
            const auto above = std::ranges::find_if(all, [&](const Part& other) {
                return other[1] + other[3] == top && std::abs(other[0] - part[0]) < fit.sameEdge &&
                       std::abs(other[0] + other[2] - part[0] - part[2]) < fit.sameEdge;
            });
            if (above == all.end()) {
                all.push_back(part);
                continue;
            }
            const int right = std::max((*above)[0] + (*above)[2], part[0] + part[2]);
            (*above)[0] = std::min((*above)[0], part[0]);
            (*above)[2] = right - (*above)[0];
            (*above)[3] += part[3];
        }
    double filled = 0;
    for (const Part& part : all) filled += static_cast<double>(part[2]) * part[3];
    const double whole = static_cast<double>(picture.width) * picture.height;
    return filled < whole * worthIt ? all : std::vector<Part>();
}

bool isClear(const Picture& picture, const std::array<int, 4>& part) {
    const auto [left, top, width, height] = part;
    for (int y = top; y < top + height; ++y)
        for (int x = left; x < left + width; ++x)
            if (picture.rgba[static_cast<std::size_t>(y * picture.width + x) * 4 + 3]) return false;
    return width > 0 && height > 0;
}
