#include "engine/ui/Screen.h"

#include "AssetStore.h"
#include "GameComponents.h"
#include "OwnFolders.h"
#include "content/CanvasSetup.h"
#include "ui/ClickButton.h"

#include <gtest/gtest.h>

namespace {

class PopupStackTest : public testing::Test, protected Screen {
protected:
    PopupStackTest() {
        setResourceFolder(programFolder() / "resources");
        stackPopups(scene);
        scene.create("Eye").add<Camera>();
    }
    // As it is when it has come in.
    SceneObject& open(const Template& popup) {
        SceneObject& shown = scene.instantiate(popup);
        auto& canvas = *shown.get<Canvas>();
        canvas.showThrough(scene.get<Camera>(), canvas.distance());
        return shown;
    }
    [[nodiscard]] static bool isPopup(const SceneObject& root) {
        const auto* canvas = root.get<Canvas>();
        return canvas && (canvas->isPopup() || canvas->sortingLayer() != "Default");
    }
    // What takes the presses that are meant for a button.
    [[nodiscard]] std::string coverOf(const SceneObject& popup, const SceneObject& button) {
        const SceneObject* const hit = Presses::hit(scene, screenPlace(button)).object;
        return hit && !hit->isBelow(popup) ? hit->path() : "";
    }
};

// All of them lie open, one over the other, and each can be pressed as it comes.
TEST_F(PopupStackTest, NoPopupOpensBehindAnother) {
    const ComponentTypes known = gameComponents();
    AssetStore store(known);
    std::vector<std::shared_ptr<Pack>> packs;
    for (const auto& file : std::filesystem::directory_iterator(programFolder() / "content"))
        if (file.path().extension() == ".uab") packs.push_back(store.open(file.path()));
    int popups = 0, buttons = 0;
    for (const auto& pack : packs)
        for (const std::string_view key : pack->keys()) {
            if (pack->type(key) != "template" || !parseJson(*pack->text(key), key).contains("Canvas"))
                continue;
            const Asset<Template> found = store.loadFrom<Template>(*pack, key);
            if (!found || !isPopup(found->root())) continue;
            SceneObject& popup = open(*found);
            ++popups;
            for (const ClickButton* button : popup.getAllBelow<ClickButton>(SceneObject::Which::activeOnly)) {
                EXPECT_EQ(coverOf(popup, button->object()), "") << key << ": " << button->object().path();
                ++buttons;
            }
            if (popup.get<Canvas>()->sortingLayer() == OVER_POPUPS_LAYER) popup.destroy();
        }
    EXPECT_GT(popups, 100);
    EXPECT_GT(buttons, 300);
}

}  // namespace
