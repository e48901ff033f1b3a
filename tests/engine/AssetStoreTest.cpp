#include "AssetStore.h"

#include "render/Sprite.h"
#include "scene/Template.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

namespace {

TEST(AssetStore, ADamagedPictureIsReportedAndLeavesItsSpritesUsable) {
    PackWriter writer;
    writer.add("atlas", "picture", std::string_view("no picture at all"));
    writer.add(
        "tile", "sprite", std::string_view(R"({"atlas": "atlas", "area": [0, 0, 4, 4], "size": [4, 4]})"));
    const ComponentTypes types;
    AssetStore assets(types);
    assets.open(writer.finish(), "common.uab");
    expectLog("common.uab: 'atlas': ");
    const Asset<Sprite> tile = assets.load<Sprite>("tile");
    ASSERT_TRUE(tile);
    EXPECT_EQ(tile->texture()->size(), glm::vec2(8, 8));
}

struct Holder : Component {
    Asset<Template> shown;
    RECORD(Holder, shown)
};

TEST(AssetStore, WhatContainsItselfIsRefused) {
    ComponentTypes types;
    types.add<Holder>("Holder");
    PackWriter writer;
    writer.add("loop", "template", std::string_view(R"({"Holder": {"shown": "other"}})"));
    writer.add("other", "template", std::string_view(R"({"Holder": {"shown": "loop"}})"));
    writer.add("plain", "template", std::string_view("{}"));
    AssetStore assets(types);
    assets.open(writer.finish(), "offers.uab");
    expectLog("loop: contains itself");
    expectLog("which does not exist");
    EXPECT_FALSE(assets.load<Template>("loop"));
    EXPECT_TRUE(assets.load<Template>("plain"));
}

// Templates within templates need room on the stack, both when they are made and when they are destroyed.
TEST(AssetStore, ThousandsWithinEachOtherEndNothing) {
    constexpr int all = 20'000;
    ComponentTypes types;
    types.add<Holder>("Holder");
    PackWriter writer;
    for (int i = 1; i < all; ++i)
        writer.add(std::to_string(i), "template", fmt::format(R"({{"Holder": {{"shown": "{}"}}}})", i + 1));
    writer.add(std::to_string(all), "template", std::string_view("{}"));
    AssetStore assets(types);
    const std::shared_ptr<Pack> pack = assets.open(writer.finish(), "offers.uab");
    expectLog("lies within 100 others");
    expectLog("which does not exist");
    EXPECT_FALSE(assets.load<Template>("1"));
    EXPECT_TRUE(assets.load<Template>(std::to_string(all - 50)));
    for (int i = all; i > 0; --i) EXPECT_TRUE(assets.load<Template>(std::to_string(i)));
    assets.close(pack, true);
}

TEST(AssetStore, APackThatIsOpenedAgainAnswersWithItsOwnContent) {
    const auto packWith = [](int side) {
        PackWriter writer;
        writer.add("icon", Picture{side, side, Bytes(static_cast<std::size_t>(side * side * 4))});
        return writer.finish();
    };
    const ComponentTypes types;
    AssetStore assets(types);
    const std::shared_ptr<Pack> old = assets.open(packWith(1), "event.uab");
    const Asset<Texture> before = assets.load<Texture>("icon");
    assets.open(packWith(2), "event.uab");
    EXPECT_EQ(assets.load<Texture>("icon")->size(), glm::vec2(2, 2));
    assets.close(old, true);
    EXPECT_FALSE(before);
    EXPECT_TRUE(assets.load<Texture>("icon"));
}

TEST(AssetStore, PicturesThatNobodyDrawsRestUntilTheyAreWanted) {
    const ComponentTypes types;
    AssetStore assets(types);
    PackWriter writer;
    writer.add("drawn", Picture{1, 1, Bytes(4)});
    writer.add("unseen", Picture{1, 1, Bytes(4)});
    assets.open(writer.finish(), "common.uab");
    const Asset<Texture> drawn = assets.load<Texture>("drawn"), unseen = assets.load<Texture>("unseen");
    const auto draw = [](const Asset<Texture>& picture) { std::ignore = picture->id(); };
    draw(drawn);
    draw(unseen);
    assets.watchPictures();
    draw(drawn);
    EXPECT_TRUE(assets.restPicture());
    EXPECT_FALSE(assets.restPicture());
    EXPECT_FALSE(drawn->rest());
    drawn->forgetDrawing();
    EXPECT_TRUE(drawn->rest());    // the picture was still loaded
    EXPECT_FALSE(unseen->rest());  // this picture rests already
    assets.wakePictures();
    unseen->forgetDrawing();
    EXPECT_TRUE(unseen->rest());
}

}  // namespace
