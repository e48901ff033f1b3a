#include "templates/TemplateFaults.h"

#include "AssetStore.h"
#include "GameComponents.h"
#include "OwnFolders.h"
#include "tables/Languages.h"

#include <gtest/gtest.h>

namespace {

// The content build only warns of these, because players can still read most of such a line.
TEST(LinesTest, HaveRoomInEveryLanguageWithTheLongestNames) {
    const ComponentTypes types = gameComponents();
    AssetStore store(types);
    for (const auto& file : std::filesystem::directory_iterator(programFolder() / "content"))
        if (file.path().extension() == ".uab") store.open(file.path());
    const auto font = store.load<Font>("fonts/standard");
    ASSERT_TRUE(font && store.has("Assets/Bundles/Quest/CanvasDialog01"));
    for (const Misfit& misfit : misfitsInStory(store, contentFolder(), Languages(contentFolder()), font))
        ADD_FAILURE() << misfit.translation << " is too long for " << misfit.where;
}

}  // namespace
