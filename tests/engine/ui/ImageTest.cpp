#include "ui/Image.h"
#include "engine/render/Drawn.h"
#include "ui/Canvas.h"
#include "ui/CanvasGroup.h"

#include <gtest/gtest.h>

namespace {

// The images are on a canvas that a camera shows. One unit of the world is 120 units of the canvas.
class ImageTest : public testing::Test, protected Drawn {
protected:
    ImageTest() { canvas.add<Canvas>().showThrough(camera.get(), 10); }
    Image& image(const glm::vec2& size, SceneObject* parent = nullptr) {
        SceneObject& object = (parent ? *parent : canvas).addChild("Image");
        object.setSizeDelta(size * 120.f);
        return object.add<Image>();
    }
    SceneObject& canvas = scene.create("Canvas");
};

TEST_F(ImageTest, FillsFromTheSideThatItIsTold) {
    Image& bar = image({8, 8});
    bar.setFillAmount(0.25f);
    struct Case {
        Fill fill;
        glm::vec2 inside, outside;
    };
    for (const auto& [fill, inside, outside] : {
             Case{Fill::right, {-3, 0}, {-1, 0}},
             Case{Fill::left, {3, 0}, {1, 0}},
             Case{Fill::up, {0, -3}, {0, -1}},
             Case{Fill::down, {0, 3}, {0, 1}},
             Case{Fill::round, {2, 2}, {-2, 2}},
         }) {
        bar.setFill(fill);
        EXPECT_EQ(colourAt(inside), "#ffffff") << static_cast<int>(fill);
        EXPECT_EQ(colourAt(outside), "#000000") << static_cast<int>(fill);
    }
    bar.setFillAmount(7);
    EXPECT_EQ(bar.fillAmount(), 1);
    EXPECT_EQ(colourAt({-2, 2}), "#ffffff");
}

// Where a picture is clear, its page may hold parts of other pictures, which must not be seen.
TEST_F(ImageTest, PartlyFilledShowsItsOwnPartsAlone) {
    Picture page{4, 1, Bytes(16, 255)};
    page.rgba[5] = page.rgba[9] = 0;  // white, purple, purple, white
    const auto ends = std::make_shared<Sprite>(
        std::make_shared<Texture>(page, Texture::Use{.smallerLevels = 0, .smooth = false}), TextureArea(),
        glm::vec2(4, 1));
    const TextureArea left{{0, 0}, {0.25f, 1}}, right{{0.75f, 0}, {1, 1}};
    ends->setParts(std::array{Sprite::Part{left, left}, Sprite::Part{right, right}});
    Image& bar = image({8, 2});
    bar.setSprite(ends);
    for (const auto& [fill, amount, seen] : {
             std::tuple{Fill::right, 0.9f, "#ffffff #000000 #000000 #ffffff #000000"},
             std::tuple{Fill::right, 0.6f, "#ffffff #000000 #000000 #000000 #000000"},
             std::tuple{Fill::left, 0.6f, "#000000 #000000 #000000 #ffffff #ffffff"},
         }) {
        bar.setFill(fill);
        bar.setFillAmount(amount);
        std::vector<std::string> colours;
        for (const float x : {-3.f, -1.f, 1.f, 2.5f, 3.8f}) colours.push_back(colourAt({x, 0}));
        EXPECT_EQ(fmt::format("{}", fmt::join(colours, " ")), seen) << amount;
    }
}

TEST_F(ImageTest, OutlineAndShadowLieOutsideOfItsRectangle) {
    const auto button = std::make_shared<Sprite>(white->texture(), TextureArea(), glm::vec2(360, 360));
    button->setAround({.left = 0, .bottom = 120, .right = 120, .top = 0});
    // The image shows its picture at twice its size, and the shadow too.
    Image& image = this->image({4, 4});
    image.setSprite(button);
    EXPECT_EQ(colourAt({-2.2f, 0}), "#000000");
    EXPECT_EQ(colourAt({3.8f, 0}), "#ffffff");
    EXPECT_EQ(colourAt({0, -3.8f}), "#ffffff");
    EXPECT_EQ(colourAt({0, 2.2f}), "#000000");
}

TEST_F(ImageTest, WhatKeepsItsProportionsStaysAtThePivot) {
    Image& leaf = image({10, 2});
    leaf.setSprite(white);
    leaf.setKeepsAspect(true);
    leaf.object().setPivot({0, 0.5f});
    EXPECT_EQ(colourAt({1, 0}), "#ffffff");
    EXPECT_EQ(colourAt({3, 0}), "#000000");
}

TEST_F(ImageTest, BordersKeepTheirWidth) {
    Picture picture{3, 3, Bytes(36, 255)};
    for (std::size_t i = 0; i < 9; ++i)
        picture.rgba[i * 4 + 1] = i == 4 ? 255 : 0;  // purple around a white middle
    auto texture = std::make_shared<Texture>(picture, Texture::Use{.smallerLevels = 0, .smooth = false});
    Image& panel = image({8, 4});
    panel.setSprite(std::make_shared<Sprite>(
        texture, TextureArea(), glm::vec2(360, 360), glm::vec2(0.5f), Borders{120, 120, 120, 120}));
    EXPECT_EQ(colourAt({-3.5f, 0}), "#ff00ff");
    EXPECT_EQ(colourAt({-2.5f, 0}), "#ffffff");
    EXPECT_EQ(colourAt({0, 1.5f}), "#ff00ff");
    EXPECT_EQ(colourAt({0, 0.5f}), "#ffffff");
    panel.setKeepsAspect(true);
    EXPECT_EQ(colourAt({-3, 0}), "#000000");
}

TEST_F(ImageTest, GroupsFadeAllThatIsOnThemAndBelow) {
    Image& outer = image({4, 4});
    auto& group = outer.object().add<CanvasGroup>();
    Image& inner = image({1, 1}, &outer.object());
    inner.setColour({1, 0, 0, 1});
    Image& beside = image({1, 1});
    beside.object().setAnchoredPosition({480, 0});
    group.alpha = 0.5f;
    EXPECT_EQ(colourAt({1, 1}), "#808080");
    EXPECT_EQ(colourAt({4, 0}), "#ffffff");
    group.alpha = 0;
    EXPECT_EQ(colourAt({0, 0}), "#000000");
    // A canvas with a sorting of its own fades with the group, too.
    auto& lifted = inner.object().add<Canvas>();
    lifted.setOwnSorting(true);
    EXPECT_EQ(colourAt({0, 0}), "#000000");
    group.alpha = 1;
    EXPECT_EQ(colourAt({0, 0}), "#ff0000");
}

}  // namespace
