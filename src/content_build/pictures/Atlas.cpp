#include "pictures/Atlas.h"

#include "data/Json.h"

#include <fmt/format.h>
#include <librsvg/rsvg.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <map>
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
            // Alpha, red, green and blue, from the highest byte down. The colours are already multiplied
            // by alpha.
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

constexpr int cellsInWord = 64;

int cellsFor(int points, int cell) { return (points + cell - 1) / cell; }

// A grid over a rectangle, with a bit for each cell that is filled. A cell is half as wide as the gap that
// has to stay between pictures. Around each filled part one more cell counts as filled, which leaves
// this gap.
class Cells {
public:
    Cells(int width, int height)
        : m_width(width), m_height(height), m_words((width + cellsInWord - 1) / cellsInWord + 1) {
        m_bits.resize(static_cast<std::size_t>(m_words) * static_cast<std::size_t>(height));
    }
    Cells(const AtlasShape& shape, int cell)
        : Cells(cellsFor(shape.width, cell) + 2, cellsFor(shape.height, cell) + 2) {
        const auto fill = [this, cell](int left, int top, int width, int height) {
            for (int y = top / cell; y < cellsFor(top + height, cell) + 2; ++y)
                for (int x = left / cell; x < cellsFor(left + width, cell) + 2; ++x)
                    word(y, x / cellsInWord) |= std::uint64_t{1} << x % cellsInWord;
        };
        if (shape.parts.empty()) fill(0, 0, shape.width, shape.height);
        for (const auto& [left, top, width, height] : shape.parts) fill(left, top, width, height);
        for (int y = 0; y < m_height; ++y) m_runs.push_back(runsOf(y));
    }
    [[nodiscard]] int width() const { return m_width; }
    [[nodiscard]] int height() const { return m_height; }
    [[nodiscard]] int filled() const {
        return std::accumulate(m_bits.begin(), m_bits.end(), 0,
            [](int sum, std::uint64_t bits) { return sum + std::popcount(bits); });
    }

    // Finds the highest row in which the shape fits, and the leftmost place in that row. `taken` has a bit
    // for each place in a row.
    [[nodiscard]] std::optional<std::pair<int, int>> placeFor(const Cells& shape) const {
        if (shape.m_width > m_width) return std::nullopt;
        Line outside(static_cast<std::size_t>(m_words), 0), taken, moved;
        for (int x = m_width - shape.m_width + 1; x < m_words * cellsInWord; ++x)
            outside[static_cast<std::size_t>(x / cellsInWord)] |= std::uint64_t{1} << x % cellsInWord;
        // The row of the shape that had no room at the last place is tried first, because it often has none
        // at the next place either.
        int hindering = 0;
        for (int y = 0; y + shape.m_height <= m_height; ++y) {
            taken = outside;
            for (int i = 0; i < shape.m_height; ++i) {
                const int row = (hindering + i) % shape.m_height;
                for (const Run& run : shape.m_runs[static_cast<std::size_t>(row)])
                    take(taken, moved, y + row, run);
                if (std::ranges::all_of(
                        taken, [](std::uint64_t word) { return word == ~std::uint64_t{0}; })) {
                    hindering = row;
                    break;
                }
            }
            for (std::size_t i = 0; i < taken.size(); ++i)
                if (~taken[i] != 0)
                    return std::pair(static_cast<int>(i) * cellsInWord + std::countr_one(taken[i]), y);
        }
        return std::nullopt;
    }
    void add(const Cells& shape, int x, int y) {
        for (int row = 0; row < shape.m_height; ++row)
            for (int i = 0; i < shape.m_words; ++i)
                word(y + row, x / cellsInWord + i) |= shape.moved(row, i, x % cellsInWord);
    }

private:
    [[nodiscard]] std::uint64_t& word(int row, int i) {
        return m_bits[static_cast<std::size_t>(row * m_words + i)];
    }
    [[nodiscard]] std::uint64_t word(int row, int i) const {
        return m_bits[static_cast<std::size_t>(row * m_words + i)];
    }
    // Word `i` of a row that is shifted to the right by `by` cells.
    [[nodiscard]] std::uint64_t moved(int row, int i, int by) const {
        const std::uint64_t coming = by > 0 && i > 0 ? word(row, i - 1) >> (cellsInWord - by) : 0;
        return word(row, i) << by | coming;
    }
    using Line = std::vector<std::uint64_t>;
    struct Run {  // neighbouring filled cells
        int begin, length;
    };
    [[nodiscard]] std::vector<Run> runsOf(int row) const {
        std::vector<Run> runs;
        for (int x = 0; x < m_width; ++x) {
            if (!(word(row, x / cellsInWord) >> x % cellsInWord & 1)) continue;
            if (runs.empty() || runs.back().begin + runs.back().length < x) runs.push_back({x, 0});
            ++runs.back().length;
        }
        return runs;
    }
    // Adds all places where the run would overlap something in this row. `moved` is only memory to work in.
    void take(Line& taken, Line& moved, int row, const Run& run) const {
        const auto first = m_bits.begin() + static_cast<std::ptrdiff_t>(row) * m_words;
        moved.assign(first, first + m_words);
        const auto join = [&moved](int by, bool keep) {
            const std::size_t words = static_cast<std::size_t>(by / cellsInWord), size = moved.size();
            const int bits = by % cellsInWord;
            for (std::size_t i = 0; i < size; ++i) {
                const std::uint64_t low = i + words < size ? moved[i + words] >> bits : 0;
                const std::uint64_t high =
                    bits > 0 && i + words + 1 < size ? moved[i + words + 1] << (cellsInWord - bits) : 0;
                moved[i] = (keep ? moved[i] : 0) | low | high;
            }
        };
        join(run.begin, false);
        for (int done = 1; done < run.length;) {  // twice as many cells at each step
            const int more = std::min(done, run.length - done);
            join(more, true);
            done += more;
        }
        for (std::size_t i = 0; i < moved.size(); ++i) taken[i] |= moved[i];
    }
    // The last word of a row stays empty, so that `moved` can shift cells into it.
    int m_width, m_height, m_words;
    std::vector<std::uint64_t> m_bits;
    std::vector<std::vector<Run>> m_runs;  // the runs of each row
};

// Packs the shapes on pages that are `width` cells wide and as high as needed. Returns no pages as soon as
// the result can't be better than `best`.
AtlasPages packPages(const std::vector<AtlasShape>& shapes, const std::vector<Cells>& cells,
    const std::vector<std::size_t>& order, int width, int height, const AtlasPages& best) {
    AtlasPages result{std::vector<AtlasPlace>(shapes.size()), {}};
    std::vector<Cells> pages;
    std::map<int, std::size_t> pageOf;  // the page of each picture that has several shapes
    for (const std::size_t i : order) {
        std::optional<std::pair<int, int>> place;
        const auto known = pageOf.find(shapes[i].picture);
        std::size_t page = known == pageOf.end() ? 0 : known->second;
        for (; !place; ++page) {
            if (known != pageOf.end() && page > known->second) return {};
            if (page == pages.size()) {
                pages.emplace_back(std::max(width, cells[i].width()), std::max(height, cells[i].height()));
                result.sizes.emplace_back();
            }
            place = pages[page].placeFor(cells[i]);
        }
        const auto [x, y] = *place;
        pages[--page].add(cells[i], x, y);
        if (shapes[i].picture >= 0) pageOf[shapes[i].picture] = page;
        result.places[i] = {static_cast<int>(page), x + 1, y + 1};
        auto& [right, bottom] = result.sizes[page];
        right = std::max(right, x + cells[i].width());
        bottom = std::max(bottom, y + cells[i].height());
        if (!best.sizes.empty() && (result.sizes.size() > best.sizes.size() || result.area() >= best.area()))
            return {};
    }
    return result;
}

}  // namespace

std::int64_t AtlasPages::area() const {
    std::int64_t area = 0;
    for (const auto& [width, height] : sizes) area += std::int64_t{width} * height;
    return area;
}

AtlasPages packPages(const std::vector<AtlasShape>& shapes, int largestPage, int gap) {
    const int cell = gap / 2, largest = largestPage / cell;
    std::vector<Cells> cells;
    for (const AtlasShape& shape : shapes) cells.emplace_back(shape, cell);
    const auto orderBy = [&](auto size) {  // the largest first
        std::vector<std::size_t> order(shapes.size());
        std::iota(order.begin(), order.end(), std::size_t{0});
        std::ranges::stable_sort(order, std::greater(), [&](std::size_t i) { return size(cells[i]); });
        return order;
    };
    std::vector<std::vector<std::size_t>> orders{orderBy([](const Cells& one) { return one.filled(); })};
    // Tries several orders and widths, because nobody can tell in advance which suits the shapes best. With
    // many small shapes it hardly matters.
    constexpr std::size_t many = 200;
    const int step = shapes.size() < many ? largest / 32 : largest / 16;
    if (shapes.size() < many) {
        orders.push_back(orderBy([](const Cells& one) { return one.width() * one.height(); }));
        orders.push_back(orderBy([](const Cells& one) { return std::max(one.width(), one.height()); }));
    }
    AtlasPages best;
    for (const std::vector<std::size_t>& order : orders)
        for (int width = largest; width >= largest / 8; width -= step) {
            AtlasPages better = packPages(shapes, cells, order, width, largest, best);
            if (!better.sizes.empty()) best = std::move(better);
        }
    for (AtlasPlace& place : best.places) {
        place.x *= cell;
        place.y *= cell;
    }
    for (auto& [width, height] : best.sizes) {
        width *= cell;
        height *= cell;
    }
    return best;
}

void copyInto(Picture& page, const Picture& picture, const std::array<int, 4>& part, int x, int y, int gap) {
    const int edge = gap / 2;
    const auto& [left, top, width, height] = part;
    for (int row = top - edge; row < top + height + edge; ++row)
        for (int column = left - edge; column < left + width + edge; ++column) {
            const int toX = x + column, toY = y + row;
            if (toX < 0 || toY < 0 || toX >= page.width || toY >= page.height) continue;
            const int fromX = std::clamp(column, 0, picture.width - 1),
                      fromY = std::clamp(row, 0, picture.height - 1);
            std::memcpy(&page.rgba[static_cast<std::size_t>(toY * page.width + toX) * 4],
                &picture.rgba[static_cast<std::size_t>(fromY * picture.width + fromX) * 4], 4);
        }
}
