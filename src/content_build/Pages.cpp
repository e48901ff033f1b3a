#include "Pages.h"

#include "AssetStore.h"
#include "Atlas.h"
#include "FilledParts.h"
#include "Parallel.h"
#include "Sources.h"
#include "data/Digest.h"

#include <set>

namespace {

constexpr int version = 7;            // raise it when pages are made in another way
constexpr int versionOfEnlarged = 2;  // the same for pictures that are enlarged on the screen
constexpr int largestPage = 2048;

Path placeOf(const Drawing& drawing, const Path& cache) {
    const auto [width, height] = drawing.pixels();
    return placeFor(fmt::format("{} {} {}", drawing.svg, width, height), ".picture", cache);
}

std::string versionOf(const Drawing& drawing) {
    return drawing.scale < usualScale ? fmt::format(" {}", versionOfEnlarged) : "";
}

using Parts = std::vector<std::array<int, 4>>;

bool isWhole(const Drawing& drawing) {
    return drawing.repeat || drawing.whole || drawing.border != std::array<float, 4>();
}

// Kept beside the drawn picture, whose points take much longer to read.
Parts keptParts(const Drawing& drawing, std::string_view name, const Path& cache) {
    if (isWhole(drawing)) return {};
    const Path place = placeOf(drawing, cache).replace_extension(".parts" + versionOf(drawing));
    if (const std::optional<std::string> kept = readTextFile(place)) return readRecord<Parts>(*kept, name);
    const Parts parts = filledParts(drawn(drawing, name, cache), drawing.scale);
    replaceFile(place, writeRecord(parts));
    return parts;
}

using Colour = std::array<std::uint8_t, 4>;

// As bright as it was but for what losing two bits did, and hardly another colour. What is clear or full stays so.
bool looksLike(const Colour& kept, const Colour& drawn) {
    std::array<int, 4> off{};
    for (std::size_t part = 0; part < off.size(); ++part) off[part] = kept[part] - drawn[part];
    return std::ranges::all_of(off, [](int each) { return std::abs(each) <= 3; }) &&
           std::abs(2 * off[0] + 4 * off[1] + off[2]) <= 2 * 7 &&
           (off[3] == 0 || (drawn[3] != 0 && drawn[3] != 255));
}

// Each colour's parts lose their two last bits, or it becomes that of a neighbour, or of one that came before, where that looks
// alike. Nobody sees it, and what repeats packs well: with all bits, a page weighs more than twice as much.
void repeatColours(Picture& page) {
    const auto width = static_cast<std::size_t>(page.width);
    const auto colourAt = [&](std::size_t point) {
        Colour colour;
        std::copy_n(&page.rgba[point * 4], 4, colour.begin());
        return colour;
    };
    std::vector<Colour> recent(1 << 20);  // the last one of each kind: five bits of each part
    for (std::size_t point = 0; point < page.rgba.size() / 4; ++point) {
        const Colour drawn = colourAt(point);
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
            {width - 1, width, width + 1, std::size_t{1}})  // the best one comes last
            if (back <= point)
                if (const Colour near = colourAt(point - back); looksLike(near, drawn)) kept = near;
        std::ranges::copy(kept, &page.rgba[point * 4]);
    }
}

class Page {
public:
    Page(std::string key, std::pair<int, int> size, bool alone, bool close)
        : m_key(std::move(key)), m_width(size.first), m_height(size.second), m_alone(alone), m_close(close) {}

    void add(const std::string& name, const Drawing& drawing, const AtlasPlace& place) {
        m_members.push_back({&name, &drawing, place});
    }
    [[nodiscard]] const auto& members() const { return m_members; }

    [[nodiscard]] Path place(const Path& cache) const {
        std::string all = fmt::format("{} {} {} {}", version, m_key, m_width, m_height);
        for (const Member& member : m_members)
            all += fmt::format("\n{} {} {} {}{}", *member.name, member.place.x, member.place.y,
                writeRecord(*member.drawing), versionOf(*member.drawing));
        return placeFor(all, ".page", cache);
    }

    void make(const Path& cache) const {
        Picture page{m_width, m_height,
            Bytes(static_cast<std::size_t>(m_width) * static_cast<std::size_t>(m_height) * 4)};
        PackWriter pack;
        for (const auto& [name, drawing, place] : m_members) {
            const Picture picture = drawn(*drawing, *name, cache);
            const Parts parts = isWhole(*drawing) ? Parts() : filledParts(picture, drawing->scale);
            Parts copied = m_close ? parts : Parts();
            if (copied.empty()) copied.push_back({0, 0, picture.width, picture.height});
            for (const auto& part : copied)
                copyInto(page, picture, part, place.x, place.y, m_alone ? 0 : atlasGap);
            pack.add(*name, "sprite",
                writeRecord(sprite(*drawing, picture, place, parts), {.leaveOutDefaults = true}));
        }
        repeatColours(page);
        pack.add(m_key, page);
        replaceFile(place(cache), pack.finish(), Flush::bySystem);
    }

private:
    struct Member {
        const std::string* name;
        const Drawing* drawing;
        AtlasPlace place;
    };

    [[nodiscard]] SpriteEntry sprite(
        const Drawing& drawing, const Picture& picture, const AtlasPlace& place, const Parts& parts) const {
        const float scale = drawing.scale;
        const auto width = static_cast<float>(picture.width), height = static_cast<float>(picture.height);
        SpriteEntry sprite{.atlas = m_key,
            .page = {static_cast<float>(m_width), static_cast<float>(m_height)},
            .area = {static_cast<float>(place.x), static_cast<float>(m_height - place.y - picture.height),
                width, height},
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
        for (const auto& [x, y, wide, high] : parts)
            sprite.parts.push_back({static_cast<float>(x), static_cast<float>(picture.height - y - high),
                static_cast<float>(wide), static_cast<float>(high)});
        return sprite;
    }

    std::string m_key;
    int m_width, m_height;
    bool m_alone, m_close;
    std::vector<Member> m_members;
};

std::vector<Page> pagesOf(const std::string& name, const Atlas& atlas, const Path& cache) {
    std::vector<Page> pages;
    if (name.starts_with('/')) {
        const auto& [picture, drawing] = *atlas.members.begin();
        pages.emplace_back((drawing.repeat ? "tiled" : "picture") + name, drawing.pixels(), true, false);
        pages.back().add(picture, drawing, {});
        return pages;
    }
    std::vector<AtlasShape> shapes;
    for (const auto& [picture, drawing] : atlas.members) {
        const auto [width, height] = drawing.pixels();
        shapes.push_back({width, height, atlas.close ? keptParts(drawing, picture, cache) : Parts()});
    }
    const AtlasPages layout = packPages(shapes, largestPage);
    for (std::size_t page = 0; page < layout.sizes.size(); ++page)
        pages.emplace_back(fmt::format("atlas/{}-{}", name, page), layout.sizes[page], false, atlas.close);
    auto place = layout.places.begin();
    for (const auto& [picture, drawing] : atlas.members) {
        pages[static_cast<std::size_t>(place->page)].add(picture, drawing, *place);
        ++place;
    }
    return pages;
}

}  // namespace

Picture drawn(const Drawing& drawing, std::string_view name, const Path& cache) {
    const Path place = placeOf(drawing, cache);
    if (std::optional<Bytes> bytes = readFile(place)) return pictureFrom(std::move(*bytes), name);
    const auto [width, height] = drawing.pixels();
    Picture picture = drawPicture(readTextFile(cache / drawing.svg).value_or(""), width, height, name);
    // Several at once may be drawn alike, and each writes a file of its own.
    const Path own = place.native() + toHex(md5(bytesOf(name)));
    std::error_code none;
    if (replaceFile(own, packedPicture(picture), Flush::bySystem)) std::filesystem::rename(own, place, none);
    return picture;
}

std::vector<std::shared_ptr<Pack>> buildPages(const Atlases& atlases, const Path& cache) {
    std::vector<std::vector<Page>> pagesOfEach(atlases.size());
    eachInParallel(atlases.size(), [&](std::size_t i) {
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
    eachInParallel(list.size(), [&](std::size_t i) { drawn(*list[i].second, list[i].first, cache); });
    eachInParallel(changed.size(), [&](std::size_t i) { changed[i]->make(cache); });

    std::vector<std::shared_ptr<Pack>> packs;
    for (const Page& page : pages) packs.push_back(Pack::open(page.place(cache)));
    return packs;
}
