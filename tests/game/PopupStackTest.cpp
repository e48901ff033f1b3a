#include "engine/ui/Screen.h"

#include "AssetStore.h"
#include "GameComponents.h"
#include "OwnFolders.h"
#include "content/CanvasSetup.h"
#include "ui/ClickButton.h"
#include "ui/ExitScreen.h"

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
    // By their keys.
    std::map<std::string, Asset<Template>> all() {
        std::map<std::string, Asset<Template>> popups;
        for (const auto& file : std::filesystem::directory_iterator(programFolder() / "content"))
            if (file.path().extension() == ".uab") m_packs.push_back(m_store.open(file.path()));
        for (const auto& pack : m_packs)
            for (const std::string_view key : pack->keys()) {
                if (pack->type(key) != "template" || !parseJson(*pack->text(key), key).contains("Canvas"))
                    continue;
                const Asset<Template> found = m_store.loadFrom<Template>(*pack, key);
                if (found && isPopup(found->root())) popups.emplace(key, found);
            }
        return popups;
    }
    // What takes the presses that are meant for a button.
    [[nodiscard]] std::string coverOf(const SceneObject& popup, const SceneObject& button) {
        const SceneObject* const hit = Presses::hit(scene, screenPlace(button)).object;
        return hit && !hit->isBelow(popup) ? hit->path() : "";
    }

private:
    const ComponentTypes m_known = gameComponents();
    AssetStore m_store{m_known};
    std::vector<std::shared_ptr<Pack>> m_packs;
};

// All of them lie open, one over the other, and each can be pressed as it comes.
TEST_F(PopupStackTest, NoPopupOpensBehindAnother) {
    int popups = 0, buttons = 0;
    for (const auto& [key, found] : all()) {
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

// Each of them with a question that opened before it, and with one that opens while it is there.
TEST_F(PopupStackTest, WhoeverLiesInFrontAnswersTheBackKey) {
    const auto popups = all();
    const Template& question = *popups.at("Assets/Bundles/popup/EarnStarsInfo");
    const auto popupOf = [](const SceneObject* object) {
        while (object->parent()) object = object->parent();
        return object;
    };
    int covering = 0;
    for (const auto& [key, found] : popups)
        for (const bool opensFirst : {true, false}) {
            SceneObject* const behind = opensFirst ? nullptr : &open(question);
            SceneObject& popup = open(*found);
            SceneObject& asks = behind ? *behind : open(question);
            const glm::vec2 middle = glm::vec2(scene.shared<Visuals>().screen) / 2.f;
            const SceneObject* const pressed = popupOf(Presses::hit(scene, middle).object);
            const bool hasWayOut = pressed->getBelow<ExitScreen>(SceneObject::Which::activeOnly) != nullptr;
            const Component* const answers = scene.shared<ExitScreens>().PeekExitScreenZ(scene);
            EXPECT_EQ(answers ? popupOf(&answers->object())->name() : "", hasWayOut ? pressed->name() : "")
                << key << (opensFirst ? " opens first" : " opens last");
            covering += pressed == &popup;
            popup.destroyNow();
            asks.destroyNow();
        }
    EXPECT_GT(covering, 100);
}

}  // namespace
