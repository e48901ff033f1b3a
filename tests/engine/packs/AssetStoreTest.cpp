#include "packs/AssetStore.h"

#include "render/Sprite.h"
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
    EXPECT_EQ(tile->texture()->size(), missingTexture()->size());
}

}  // namespace
