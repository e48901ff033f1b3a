#include "text/WorldText.h"
#include "engine/render/Drawn.h"
#include "text/Text.h"

#include <gtest/gtest.h>

namespace {

class WorldTextTest : public testing::Test, protected Drawn {
protected:
    WorldText& write(std::string text, float size) {
        auto& written = scene.create("Text").add<WorldText>();
        written.setText(std::move(text));
        written.size = size;
        return written;
    }
    GlyphAtlas& atlas = scene.shared<GlyphAtlas>();
};

TEST_F(WorldTextTest, FiveHundredCharactersOfAllScriptsAreOneDrawCall) {
    std::string text;
    const std::string part = "Island Остров 島を直す 섬을 고치다 修复岛屿 ";
    for (std::size_t i = 0; i < 500; i += toCodePoints(part).size()) text += part;
    WorldText& written = write(text, 0.3f);
    written.outline = 0.02f;
    EXPECT_EQ(draw().calls, 1);
    EXPECT_EQ(draw().calls, 1);
    EXPECT_GT(written.bounds().size().x, 50);
}

TEST_F(WorldTextTest, ItsLettersLieWhereItsBoundsSay) {
    WorldText& written = write("■", 4);
    written.colour = {1, 0, 0, 1};
    written.object().setPosition({1, 1, 0});
    const Bounds bounds = written.bounds();
    EXPECT_NEAR(bounds.centre().x, 1, 0.01);
    EXPECT_EQ(colourAt({1, 1}), "#ff0000");
    EXPECT_EQ(colourAt({bounds.max.x + 0.3f, 1}), "#000000");
    written.colour = {0, 1, 0, 0.5f};
    EXPECT_EQ(colourAt({1, 1}), "#008000");
}

// When a texture has no room for more letters, a larger one is begun. Texts that were written before must
// still be there.
TEST_F(WorldTextTest, SurvivesAFullTexture) {
    write("■", 4).colour = {1, 0, 0, 1};
    draw();
    const int age = atlas.age();
    const Font& font = *scene.shared<Fonts>().standard();
    for (std::uint32_t glyph = 1; atlas.age() == age && glyph < 2000; ++glyph)
        atlas.find(font.face(0), {glyph, 150});
    EXPECT_GT(atlas.age(), age);
    EXPECT_EQ(colourAt({0, 0}), "#ff0000");
}

}  // namespace
