#include "pictures/Pages.h"

#include "AssetStore.h"
#include "common/Progress.h"
#include "common/Sources.h"
#include "pictures/Atlas.h"
#include "pictures/FilledParts.h"

#include <random>
#include <set>

namespace {

constexpr int version = 9;            // has to be raised when pages are made in another way
constexpr int versionOfEnlarged = 2;  // has to be raised when only enlarged pictures are made in another way
constexpr int largestPage = 2048;

Path placeOf(const Drawing& drawing, const Path& cache) {
    const auto [width, height] = drawing.pixels();
    return placeFor(fmt::format("{} {} {}", drawing.svg, width, height), ".picture", cache);
}

// Several threads may write the same file at once. So each writes a file of its own first, and then
// renames it.
void keep(const Path& place, std::span<const std::uint8_t> content) {
    const Path own = fmt::format("{}-{:x}", place.native(), std::random_device()());
    std::error_code none;
    if (replaceFile(own, content, Flush::bySystem)) std::filesystem::rename(own, place, none);
}

std::string versionOf(const Drawing& drawing) {
    return drawing.scale < usualScale ? fmt::format(" {}", versionOfEnlarged) : "";
}

using Parts = std::vector<std::array<int, 4>>;

bool isWhole(const Drawing& drawing) {
    return drawing.repeat || drawing.whole || drawing.border != std::array<float, 4>();
}

// The parts are kept in a small file, because reading all points of the drawn picture takes much longer.
Parts keptParts(const Drawing& drawing, std::string_view name, const Path& cache) {
    if (isWhole(drawing)) return {};
    const Path place = placeOf(drawing, cache).replace_extension(".parts" + versionOf(drawing));
    if (const std::optional<std::string> kept = readTextFile(place)) return readRecord<Parts>(*kept, name);
    const Parts parts = filledParts(drawn(drawing, name, cache), drawing.scale);
    keep(place, bytesOf(writeRecord(parts)));
    return parts;
}

using Colour = std::array<std::uint8_t, 4>;

// Whether the colour `kept` can stand for the colour `drawn`: about as bright, and of nearly the same hue.
// Points that are completely clear or completely opaque have to stay so.
bool looksLike(const Colour& kept, const Colour& drawn) {
    const int red = kept[0] - drawn[0], green = kept[1] - drawn[1], blue = kept[2] - drawn[2],
              alpha = kept[3] - drawn[3];
    return std::abs(red) <= 3 && std::abs(green) <= 3 && std::abs(blue) <= 3 && std::abs(alpha) <= 3 &&
           std::abs(2 * red + 4 * green + blue) <= 2 * 7 &&
           (alpha == 0 || (drawn[3] != 0 && drawn[3] != 255));
}

// Changes colours slightly so that more of them repeat, because that packs well: with all bits, a page weighs
// more than twice as much. Each part of a colour loses its last two bits. Or the point gets the colour of a
// neighbour, or of an earlier point, if that looks alike. Nobody sees the difference.
void repeatColours(Picture& picture, std::vector<Colour>& recent) {
    const auto width = static_cast<std::size_t>(picture.width);
    const auto colourAt = [&](std::size_t point) {
        Colour colour;
        std::copy_n(&picture.rgba[point * 4], 4, colour.begin());
        return colour;
    };
    for (std::size_t point = 0; point < picture.rgba.size() / 4; ++point) {
        const Colour drawn = colourAt(point);
        if (drawn == Colour()) {  // most points are clear, and stay so
            recent[0] = drawn;
            continue;
        }
        Colour kept = drawn;
        std::size_t kind = 0;
        for (std::uint8_t& part : kept) {
            if (part <= 252) part = static_cast<std::uint8_t>((part + 2) & ~3);
            kind = kind << 5 | part >> 3;
        }
        Colour& last = recent[kind];
        if (looksLike(last, drawn))
            kept = last;
        else
            last = kept;
        for (const std::size_t back :
            {width - 1, width, width + 1, std::size_t{1}})  // the best candidate is tried last
            if (back <= point)
                if (const Colour near = colourAt(point - back); looksLike(near, drawn)) kept = near;
        std::ranges::copy(kept, &picture.rgba[point * 4]);
    }
}

// Some parts of a picture that lie together on the page.
struct Piece {
    Parts parts;         // places in the picture; empty: the whole picture
    AtlasPlace place{};  // the place on the page where the corner of the whole picture would be
};

// Cuts a picture into pieces between its parts. A large part is a piece of its own. Small parts stay together
// if they touch in the same strip. Such pieces fill the page almost without holes.
std::vector<Piece> piecesOf(const Parts& parts) {
    constexpr int strip = 64;
    if (parts.empty()) return {Piece()};
    const auto touch = [](const Parts::value_type& a, const Parts::value_type& b) {
        return a[0] < b[0] + b[2] && b[0] < a[0] + a[2] && a[1] <= b[1] + b[3] && b[1] <= a[1] + a[3];
    };
    std::vector<Piece> pieces;
    for (const auto& part : parts) {
        const auto joins = [&](const Piece& piece) {
            const auto& first = piece.parts.front();
            return part[3] < strip && first[3] < strip && part[1] / strip == first[1] / strip &&
                   std::ranges::any_of(piece.parts, [&](const auto& each) { return touch(each, part); });
        };
        const auto found = std::ranges::find_if(pieces, joins);
        if (found == pieces.end())
            pieces.push_back({{part}});
        else
            found->parts.push_back(part);
    }
    return pieces;
}

// The upper left corner of the rectangle around all parts, rounded down to whole steps. Smaller copies of a
// page join neighbouring points into one. Thanks to the rounding, these are the same points as in smaller
// copies of the whole picture.
std::pair<int, int> cornerOf(const Parts& parts) {
    if (parts.empty()) return {0, 0};
    constexpr int step = atlasGap / 2;
    const auto least = [&](std::size_t side) {
        const int first =
            (*std::ranges::min_element(parts, {}, [side](const auto& part) { return part[side]; }))[side];
        return first / step * step;
    };
    return {least(0), least(1)};
}

AtlasShape shapeOf(const Drawing& drawing, Parts parts, int picture) {
    const auto [width, height] = drawing.pixels();
    if (parts.empty()) return {width, height, {}, picture};
    const auto [left, top] = cornerOf(parts);
    AtlasShape shape{0, 0, std::move(parts), picture};
    for (auto& [x, y, wide, high] : shape.parts) {
        x -= left;
        y -= top;
        shape.width = std::max(shape.width, x + wide);
        shape.height = std::max(shape.height, y + high);
    }
    return shape;
}

class Page {
public:
    Page(std::string key, int width, int height, int gap, bool close)
        : m_key(std::move(key)), m_width(width), m_height(height), m_gap(gap), m_close(close) {}

    void add(const std::string& name, const Drawing& drawing, std::vector<Piece> pieces) {
        m_members.push_back({&name, &drawing, std::move(pieces)});
    }
    [[nodiscard]] const auto& members() const { return m_members; }

    [[nodiscard]] Path place(const Path& cache) const {
        std::string all = fmt::format("{} {} {} {}", version, m_key, m_width, m_height);
        for (const Member& member : m_members) {
            all += fmt::format(
                "\n{} {}{}", *member.name, writeRecord(*member.drawing), versionOf(*member.drawing));
            for (const Piece& piece : member.pieces)
                all += fmt::format(" {} {}", piece.place.x, piece.place.y);
        }
        return placeFor(all, ".page", cache);
    }

    void make(const Path& cache) const {
        Picture page{m_width, m_height,
            Bytes(static_cast<std::size_t>(m_width) * static_cast<std::size_t>(m_height) * 4)};
        PackWriter pack;
        // For each kind of colour, the one that was used last. Colours are of one kind if red, green, blue
        // and alpha each have the same first five bits.
        std::vector<Colour> recent(1 << 20);
        for (const auto& [name, drawing, placed] : m_members) {
            Picture picture = drawn(*drawing, *name, cache);
            repeatColours(picture, recent);
            std::vector<Piece> pieces = placed;
            for (const Piece& piece : pieces) {
                const Parts whole{{0, 0, picture.width, picture.height}};
                for (const auto& part : piece.parts.empty() ? whole : piece.parts)
                    copyInto(page, picture, part, piece.place.x, piece.place.y, m_gap);
            }
            if (!m_close && !isWhole(*drawing)) pieces[0].parts = filledParts(picture, drawing->scale);
            pack.add(
                *name, "sprite", writeRecord(sprite(*drawing, picture, pieces), {.leaveOutDefaults = true}));
        }
        pack.add(m_key, page);
        replaceFile(place(cache), pack.finish(), Flush::bySystem);
    }

private:
    struct Member {
        const std::string* name;
        const Drawing* drawing;
        std::vector<Piece> pieces;
    };

    [[nodiscard]] SpriteEntry sprite(
        const Drawing& drawing, const Picture& picture, const std::vector<Piece>& pieces) const {
        const float scale = drawing.scale;
        const auto width = static_cast<float>(picture.width), height = static_cast<float>(picture.height);
        const auto placeOf = [&](const Piece& piece) {
            return std::array{static_cast<float>(piece.place.x),
                static_cast<float>(m_height - piece.place.y - picture.height)};
        };
        const std::array<float, 2> corner = placeOf(pieces[0]);
        SpriteEntry sprite{.atlas = m_key,
            .page = {static_cast<float>(m_width), static_cast<float>(m_height)},
            .area = {corner[0], corner[1], width, height},
            .size = {width / scale, height / scale},
            .pivot = {drawing.pivot[0], drawing.pivot[1]},
            .border = drawing.border,
            .around = drawing.around,
            .unit = drawing.unit};
        if (drawing.border != std::array<float, 4>()) {
            const auto [left, bottom, right, top] = drawing.border;
            const auto points = [scale](float units) { return static_cast<int>(units * scale); };
            sprite.hollow = isClear(picture, {points(left), points(top), picture.width - points(left + right),
                                                 picture.height - points(top + bottom)});
        }
        if (pieces[0].parts.empty()) return sprite;
        for (const Piece& piece : pieces) {
            SpriteEntry::Piece& entry = sprite.pieces.emplace_back();
            entry.at = placeOf(piece);
            for (const auto& [x, y, wide, high] : piece.parts)
                entry.parts.push_back({static_cast<float>(x), static_cast<float>(picture.height - y - high),
                    static_cast<float>(wide), static_cast<float>(high)});
        }
        return sprite;
    }

    std::string m_key;
    int m_width, m_height, m_gap;
    bool m_close;
    std::vector<Member> m_members;
};

// Keeps the layout for later builds, because it takes many tries.
AtlasPages layoutOf(const std::vector<AtlasShape>& shapes, int gap, const Path& cache) {
    std::string all = fmt::format("{} {}", version, gap);
    for (const AtlasShape& shape : shapes)
        all +=
            fmt::format("\n{} {} {} {}", shape.width, shape.height, shape.picture, writeRecord(shape.parts));
    const Path place = placeFor(all, ".layout", cache);
    if (const std::optional<std::string> kept = readTextFile(place))
        return readRecord<AtlasPages>(*kept, "layout");
    AtlasPages layout = packPages(shapes, largestPage, gap);
    keep(place, bytesOf(writeRecord(layout)));
    return layout;
}

std::vector<Page> pagesOf(const std::string& name, const Atlas& atlas, const Path& cache) {
    std::vector<Page> pages;
    if (name.starts_with('/')) {
        const auto& [picture, drawing] = *atlas.members.begin();
        const auto [width, height] = drawing.pixels();
        pages.emplace_back((drawing.repeat ? "tiled" : "picture") + name, width, height, 0, false);
        pages.back().add(picture, drawing, {Piece()});
        return pages;
    }
    std::vector<std::vector<Piece>> pictures;
    const int gap = atlas.seenLarge ? closeGap : atlasGap;
    AtlasPages layout;
    for (const bool cut : {true, false}) {  // if the pieces of a picture need two pages, it stays whole
        if (!layout.sizes.empty()) break;
        pictures.clear();
        std::vector<AtlasShape> shapes;
        for (const auto& [picture, drawing] : atlas.members) {
            const Parts parts = atlas.close ? keptParts(drawing, picture, cache) : Parts();
            pictures.push_back(cut ? piecesOf(parts) : std::vector{Piece{parts}});
            for (const Piece& piece : pictures.back())
                shapes.push_back(shapeOf(drawing, piece.parts, cut ? static_cast<int>(pictures.size()) : -1));
        }
        layout = layoutOf(shapes, gap, cache);
    }
    for (std::size_t page = 0; page < layout.sizes.size(); ++page)
        pages.emplace_back(fmt::format("{}/{}-{}", atlas.seenLarge ? "near" : "atlas", name, page),
            layout.sizes[page][0], layout.sizes[page][1], gap, atlas.close);
    auto place = layout.places.begin();
    auto pieces = pictures.begin();
    for (const auto& [picture, drawing] : atlas.members) {
        const auto page = static_cast<std::size_t>(place->page);
        for (Piece& piece : *pieces) {
            piece.place = *place++;
            const auto [left, top] = cornerOf(piece.parts);
            piece.place.x -= left;
            piece.place.y -= top;
        }
        pages[page].add(picture, drawing, std::move(*pieces++));
    }
    return pages;
}

}  // namespace

Picture drawn(const Drawing& drawing, std::string_view name, const Path& cache) {
    const Path place = placeOf(drawing, cache);
    if (std::optional<Bytes> bytes = readFile(place)) return pictureFrom(std::move(*bytes), name);
    const auto [width, height] = drawing.pixels();
    Picture picture = drawPicture(readTextFile(cache / drawing.svg).value_or(""), width, height, name);
    keep(place, packedPicture(picture));
    return picture;
}

std::vector<std::shared_ptr<Pack>> buildPages(const Atlases& atlases, const Path& cache) {
    std::vector<std::vector<Page>> pagesOfEach(atlases.size());
    eachWithProgress("Arranging pictures", atlases.size(), [&](std::size_t i) {
        const auto& [name, atlas] = *std::next(atlases.begin(), static_cast<std::ptrdiff_t>(i));
        pagesOfEach[i] = pagesOf(name, atlas, cache);
    });
    std::vector<Page> pages;
    for (std::vector<Page>& some : pagesOfEach) std::ranges::move(some, std::back_inserter(pages));

    std::vector<const Page*> changed;
    std::map<std::string_view, const Drawing*> undrawn;
    for (const Page& page : pages) {
        if (std::filesystem::exists(page.place(cache))) continue;
        changed.push_back(&page);
        for (const auto& member : page.members())
            if (!std::filesystem::exists(placeOf(*member.drawing, cache)))
                undrawn[*member.name] = member.drawing;
    }
    const std::vector<std::pair<std::string_view, const Drawing*>> list(undrawn.begin(), undrawn.end());
    eachWithProgress("Painting pictures", list.size(),
        [&](std::size_t i) { drawn(*list[i].second, list[i].first, cache); });
    eachWithProgress("Packing pictures", changed.size(), [&](std::size_t i) { changed[i]->make(cache); });

    std::vector<std::shared_ptr<Pack>> packs;
    for (const Page& page : pages) packs.push_back(Pack::open(page.place(cache)));
    return packs;
}
