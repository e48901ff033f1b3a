/*
 * Writes small pictures as PNG and reads them back, and checks that damaged data ends in a
 * DataError.
 */
#include "render/Png.h"

#include "data/Json.h"

#include <gtest/gtest.h>

namespace {

TEST(Png, KeepsColoursAndReadsThemMultipliedByAlpha) {
    // No colour exceeds its alpha, as multiplied colours demand: 64 and 32 stay below 128.
    const Picture picture{2, 1, {200, 100, 0, 255, 64, 32, 0, 128}};
    const Bytes png = writePng(picture);
    EXPECT_EQ(readPng(png, "icon.png").rgba, picture.rgba);
}

TEST(Png, SaysWhatIsWrongWithABrokenOne) {
    Bytes png = writePng({8, 8, Bytes(8 * 8 * 4, 77)});
    png.resize(png.size() / 2);
    for (const Bytes& broken : {png, Bytes{}, Bytes{1, 2, 3}}) try {
            readPng(broken, "avatar.png");
            ADD_FAILURE() << "was read";
        } catch (const DataError& error) {
            EXPECT_TRUE(std::string_view(error.what()).starts_with("avatar.png: ")) << error.what();
        }
}

}  // namespace
