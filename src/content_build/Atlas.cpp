#include "Atlas.h"

#include "data/Json.h"

#include <fmt/format.h>
#include <librsvg/rsvg.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <numeric>

Picture drawPicture(const std::string& svg, int width, int height, std::string_view name) {
    GError* error = nullptr;
    const auto fail = [&]() -> DataError {
        DataError result(fmt::format("drawings/{}: {}", name, error ? error->message : "can't be drawn"));
        if (error) g_error_free(error);
        return result;
    };
    const std::unique_ptr<RsvgHandle, void (*)(gpointer)> drawing(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error),
        g_object_unref);
    if (!drawing) throw fail();
    const std::unique_ptr<cairo_surface_t, void (*)(cairo_surface_t*)> surface(
        cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height), cairo_surface_destroy);
    const std::unique_ptr<cairo_t, void (*)(cairo_t*)> brush(cairo_create(surface.get()), cairo_destroy);
    const RsvgRectangle area{0, 0, static_cast<double>(width), static_cast<double>(height)};
    if (!rsvg_handle_render_document(drawing.get(), brush.get(), &area, &error)) throw fail();
    cairo_surface_flush(surface.get());

    Picture picture{
        width, height, Bytes(static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4)};
    const unsigned char* data = cairo_image_surface_get_data(surface.get());
    const int stride = cairo_image_surface_get_stride(surface.get());
    std::uint8_t* out = picture.rgba.data();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x, out += 4) {
            // Alpha, red, green, blue from the highest byte down; already multiplied.
            std::uint32_t point = 0;
            std::memcpy(&point, data + y * stride + x * 4, 4);
            out[0] = static_cast<std::uint8_t>(point >> 16);
            out[1] = static_cast<std::uint8_t>(point >> 8);
            out[2] = static_cast<std::uint8_t>(point);
            out[3] = static_cast<std::uint8_t>(point >> 24);
        }
    return picture;
}

namespace {

// The upper outline of what is placed, as steps from left to right; a rectangle goes where it lies highest.
class Skyline {
public:
    Skyline(int side, int gap) : m_side(side), m_gap(gap), m_steps{{gap, gap, side - gap}} {}

    std::optional<std::pair<int, int>> place(int width, int height) {
        const int w = width + m_gap, h = height + m_gap;
        int best = m_side;
        std::size_t chosen = m_steps.size();
        for (std::size_t i = 0; i < m_steps.size(); ++i)
            if (const int y = levelFor(i, w); y >= 0 && y + h <= m_side && y < best) best = y, chosen = i;
        if (chosen == m_steps.size()) return std::nullopt;
        const int x = m_steps[chosen].x;
        raise(chosen, x, best + h, w);
        m_lowest = std::max(m_lowest, best + h);
        return std::pair(x, best);
    }
    [[nodiscard]] int height() const { return m_lowest; }

private:
    struct Step {
        int x, y, width;
    };
    [[nodiscard]] int levelFor(std::size_t first, int width) const {
        if (m_steps[first].x + width > m_side) return -1;
        int y = 0;
        for (std::size_t i = first; width > 0 && i < m_steps.size(); width -= m_steps[i++].width)
            y = std::max(y, m_steps[i].y);
        return y;
    }
    void raise(std::size_t first, int x, int y, int width) {
        m_steps.insert(m_steps.begin() + static_cast<std::ptrdiff_t>(first), {x, y, width});
        for (std::size_t i = first + 1; i < m_steps.size();) {
            const int covered = x + width - m_steps[i].x;
            if (covered <= 0) break;
            if (covered < m_steps[i].width) {
                m_steps[i].x += covered;
                m_steps[i].width -= covered;
                break;
            }
            m_steps.erase(m_steps.begin() + static_cast<std::ptrdiff_t>(i));
        }
    }
    int m_side, m_gap, m_lowest = 0;
    std::vector<Step> m_steps;
};

}  // namespace

AtlasPages packPages(const std::vector<std::pair<int, int>>& sizes, int largestPage, int gap) {
    std::vector<std::size_t> order(sizes.size());
    std::iota(order.begin(), order.end(), std::size_t{0});
    std::ranges::stable_sort(
        order, std::greater(), [&](std::size_t i) { return std::pair(sizes[i].second, sizes[i].first); });

    AtlasPages result{std::vector<AtlasPlace>(sizes.size()), {}};
    std::vector<Skyline> pages;
    for (const std::size_t i : order) {
        const auto [width, height] = sizes[i];
        for (std::size_t page = 0;; ++page) {
            if (page == pages.size())
                pages.emplace_back(std::max(largestPage, std::max(width, height) + 2 * gap), gap);
            if (const auto place = pages[page].place(width, height)) {
                result.places[i] = {static_cast<int>(page), place->first, place->second};
                break;
            }
        }
    }
    for (std::size_t page = 0; page < pages.size(); ++page) {
        int right = 1;
        for (std::size_t i = 0; i < sizes.size(); ++i)
            if (result.places[i].page == static_cast<int>(page))
                right = std::max(right, result.places[i].x + sizes[i].first + gap);
        result.sizes.emplace_back((right + 3) / 4 * 4, (pages[page].height() + 3) / 4 * 4);
    }
    return result;
}

void copyInto(Picture& page, const Picture& picture, int x, int y, int gap) {
    const int edge = gap / 2;
    for (int row = -edge; row < picture.height + edge; ++row)
        for (int column = -edge; column < picture.width + edge; ++column) {
            const int toX = x + column, toY = y + row;
            if (toX < 0 || toY < 0 || toX >= page.width || toY >= page.height) continue;
            const int fromX = std::clamp(column, 0, picture.width - 1),
                      fromY = std::clamp(row, 0, picture.height - 1);
            std::memcpy(&page.rgba[static_cast<std::size_t>(toY * page.width + toX) * 4],
                &picture.rgba[static_cast<std::size_t>(fromY * picture.width + fromX) * 4], 4);
        }
}
