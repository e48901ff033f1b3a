/*
 * Runs two material effects in small steps of time and reads the numbers they write into the
 * picture's material. The fixture keeps hold of that material, so its values can still be read
 * when the picture is gone.
 */
#include "widgets/ShaderEffects.h"

#include "engine/ui/Screen.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

class ShaderEffectsTest : public testing::Test, protected Screen {
protected:
    ShaderEffectsTest() { addShaderEffects(types); }
    Image& picture(std::string_view effect) {
        SceneObject& object = show(fmt::format(R"({{"Canvas": {{}}, "children": [
            {{"name": "Picture", "active": false, "rect": {{}}, "Image": {{}}, {}}}]}})",
            effect));
        auto* image = object.find<Image>("Picture");
        image->material();
        material = image->sharedMaterial();
        image->object().setActive(true);
        return *image;
    }
    void wait(Seconds time) {
        for (; time > 1e-6; time -= 0.01) frame(0.01);
    }
    // The -9 stands for a value that is missing, so it can't be taken for a real 0.
    float value(const char* name) { return material->values.number(name).value_or(-9); }

    Asset<Material> material;  // outlives the picture
};

TEST_F(ShaderEffectsTest, APictureComesAndGoesAndLeavesItsMaterialAsItBegan) {
    Image& image = picture(R"("UI_FadeInOut": {"fadeIn": true, "fadeOut": true, "fadeOut_delay": 3})");
    constexpr struct {
        Seconds at;
        float alpha;
    } film[] = {{0.9, 0}, {2.1, 1}, {2.9, 1}, {4.1, 0}};
    Seconds now = 0;
    for (const auto& [at, alpha] : film) {
        wait(at - now);
        now = at;
        EXPECT_FLOAT_EQ(value("_Alpha"), alpha) << at;
    }
    // The fade has already ended at 0. Setting 1 first shows that it is the destruction that puts
    // the starting value back.
    material->values.set("_Alpha", 1.f);
    image.object().destroy();
    frame();
    EXPECT_EQ(value("_Alpha"), 0);
}

TEST_F(ShaderEffectsTest, AGlintRunsOverItsPictureAndRests) {
    picture(
        R"("UI_ButtonGlintAnimator": {"minValue": 0, "maxValue": 1, "speed": 2, "timeBetweenGlints": 1})");
    // At speed 2 the way from 0 to 1 takes half a second, so a quarter shows the middle. Then it
    // rests at 0 for one second, and 1.8 seconds after the start the second glint is about
    // halfway.
    wait(0.25);
    EXPECT_NEAR(value("_GlintProgress"), 0.5f, 0.03f);
    wait(0.3);
    EXPECT_EQ(value("_GlintProgress"), 0);
    wait(0.9);
    EXPECT_EQ(value("_GlintProgress"), 0);
    wait(0.35);
    EXPECT_NEAR(value("_GlintProgress"), 0.5f, 0.1f);
}

}  // namespace
