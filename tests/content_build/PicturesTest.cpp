#include "Atlas.h"
#include "Drawings.h"

#include "Folder.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;

std::string svg(std::string_view inside) {
    return fmt::format(R"(<svg xmlns="http://www.w3.org/2000/svg" width="20" height="10">{}</svg>)", inside);
}

TEST(Drawings, MarksAreFilledInAndFamiliesMade) {
    const ContentFolder folder{
        {"pictures/dots/_dot.svg", svg(R"-(<circle id="a" fill="@{main.dark}" r="@(r)"/><use href="#a"/>)-")},
        {"pictures/dots/pair.svg", svg("<!-- @{nothing} -->@[dots/big]@[dots/big]")},
        {"pictures/variants.json", R"({"sets": {"size": {"big": {"r": "9"}, "small": {"r": "2"}}},
            "pictures": {"dots/{size}": {"from": "dots/_dot.svg", "with": {"main": "sea"}}}})"},
        {"pictures/pictures.json", R"({"dots/*": {"unit": 160, "scale": 2}, "dots/s*": {"scale": 1}})"}};
    const auto drawings = readDrawings(folder.content());
    ASSERT_EQ(drawings.size(), 3u);
    EXPECT_EQ(drawings.at("dots/small").svg, svg(R"(<circle id="a" fill="#006666" r="2"/><use href="#a"/>)"));
    EXPECT_THAT(drawings.at("dots/pair").svg, HasSubstr(R"(<g><circle id="i2-a" fill="#006666" r="9"/>)"));
    EXPECT_EQ(drawings.at("dots/big").settings.scale, 2);
    EXPECT_EQ(drawings.at("dots/small").settings.scale, 1);
    EXPECT_EQ(drawings.at("dots/small").settings.unit, 160);
}

TEST(Drawings, MessagesNameTheDrawing) {
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"@{see}", "pictures/a.svg: the palette has no 'see'"},
        {"@(r)", "pictures/a.svg: nobody says what 'r' is"},
        {"@[b]", "pictures/b.svg is missing"},
        {"@[a]", "pictures/a.svg takes itself in"},
        {"@{sea", "pictures/a.svg: a mark is never closed"},
    };
    for (const auto& [text, message] : cases) {
        const ContentFolder folder{{"pictures/a.svg", svg(text)}};
        EXPECT_THAT(faultOf([&] { readDrawings(folder.content()); }), HasSubstr(message)) << text;
    }
    EXPECT_THAT(faultOf([] { drawPicture("<svg", 1, "a"); }), HasSubstr("pictures/a: "));
}

TEST(Drawings, AreDrawnFromTheTopWithColoursMultipliedByAlpha) {
    const Picture picture =
        drawPicture(svg(R"(<rect width="20" height="5" fill="#f00" fill-opacity="0.5"/>)"), 2, "half");
    EXPECT_EQ(picture.width, 40);
    EXPECT_EQ(picture.height, 20);
    EXPECT_THAT(std::span(picture.rgba).first(4), testing::ElementsAre(128, 0, 0, 128));
    EXPECT_EQ(picture.rgba.back(), 0);
}

TEST(Atlas, PicturesNeitherMeetNorLeaveTheirPage) {
    std::vector<std::pair<int, int>> sizes;
    for (int i = 0; i < 150; ++i) sizes.emplace_back(3 + i * 37 % 60, 3 + i * 23 % 40);
    sizes.emplace_back(300, 20);  // wider than a page should be
    constexpr int gap = 4;
    const AtlasPages pages = packPages(sizes, 256, gap);
    std::int64_t area = 0, used = 0;
    for (const auto& [width, height] : pages.sizes) area += width * height;
    for (std::size_t i = 0; i < sizes.size(); ++i) {
        const auto& [page, x, y] = pages.places[i];
        const auto& [width, height] = sizes[i];
        used += width * height;
        EXPECT_GE(std::min(x, y), gap);
        EXPECT_LE(x + width + gap, pages.sizes[static_cast<std::size_t>(page)].first);
        EXPECT_LE(y + height + gap, pages.sizes[static_cast<std::size_t>(page)].second);
        for (std::size_t j = 0; j < i; ++j) {
            const auto& [otherPage, otherX, otherY] = pages.places[j];
            EXPECT_TRUE(page != otherPage || x >= otherX + sizes[j].first + gap ||
                        otherX >= x + width + gap || y >= otherY + sizes[j].second + gap ||
                        otherY >= y + height + gap);
        }
    }
    EXPECT_GT(static_cast<double>(used) / static_cast<double>(area), 0.6);
}

}  // namespace
