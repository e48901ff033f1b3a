// Rules for every popup of the game, whoever opens it, and for the buttons of all screens.

#include "engine/ui/Screen.h"

#include "AssetStore.h"
#include "GameComponents.h"
#include "OwnFolders.h"
#include "content/CanvasSetup.h"
#include "device/Device.h"
#include "popups/ExitScreen.h"
#include "ui/Layout.h"
#include "ui/ScrollView.h"
#include "widgets/ClickButton.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <iostream>
#include <map>
#include <random>

namespace {

// The fixture is itself a Screen, so each test works directly with its scene, input and frames.
// The constructor opens the packs next to the program and gathers into `screens` each template
// that has a Canvas. The tests go through that list and open the screens they need, so a new popup
// in the content is tested without being named here.
class EveryPopupTest : public testing::Test, protected Screen {
protected:
    EveryPopupTest() {
        setResourceFolder(programFolder() / "resources");
        stackPopups(scene);
        scene.create("Eye").add<Camera>();
        // A directory iterator promises no order, so no test may count on which screen comes first
        // in `screens`.
        for (const auto& file : std::filesystem::directory_iterator(programFolder() / "content"))
            if (file.path().extension() == ".uab") m_packs.push_back(m_store.open(file.path()));
        for (const auto& pack : m_packs)
            for (const std::string_view key : pack->keys())
                if (pack->type(key) == "template" && parseJson(*pack->text(key), key).contains("Canvas"))
                    if (const Asset<Template> found = m_store.loadFrom<Template>(*pack, key))
                        screens.push_back({std::string(key), found});
    }
    // Shows a popup in its place on the screen, without its entrance.
    SceneObject& open(const Template& popup) {
        SceneObject& shown = scene.instantiate(popup);
        auto& canvas = *shown.get<Canvas>();
        // The popup is drawn through the scene's own camera, at the distance its canvas already
        // has, so that hits and screen places are worked out as for a popup opened in a game.
        canvas.showThrough(scene.get<Camera>(), canvas.distance());
        return shown;
    }
    // The path of the object that takes the presses meant for a button; empty if the button gets them.
    [[nodiscard]] std::string coverOf(const SceneObject& popup, const SceneObject& button) {
        // Only a hit outside the popup counts as a cover. A hit on another part of the same popup
        // gives an empty path, and so does a press that meets nothing at all.
        const SceneObject* const hit = Presses::hit(scene, screenPlace(button)).object;
        return hit && !hit->isBelow(popup) ? hit->path() : "";
    }

    // Switches off all components that need a game. The screen still looks as it does in a game.
    static void leaveOnlyPicture(const SceneObject& screen) {
        // Canvas parts, layout groups, layout elements and LTAnimations stay on, because places
        // and sizes come from them. Whatever else is attached is switched off, as there is no game
        // here that it could ask.
        for (Component* component : screen.getAllBelow<Component>())
            if (!componentAs<CanvasPart>(*component) && !componentAs<LayoutGroup>(*component) &&
                !componentAs<LayoutElement>(*component) && !componentAs<LTAnimation>(*component))
                component->setEnabled(false);
    }

private:
    // Members are built in the order of their declaration, and the store is built from these
    // types, so this line must stay above it. Destruction runs the other way: `screens` goes
    // first, then the packs, then the store.
    const ComponentTypes m_known = gameComponents();
    AssetStore m_store{m_known};
    std::vector<std::shared_ptr<Pack>> m_packs;

protected:
    struct Shown {
        std::string key;
        Asset<Template> looks;
        // A canvas counts as a popup if it is marked as one or if it has left the "Default"
        // sorting layer. A template without a Canvas on its root is none.
        [[nodiscard]] bool isPopup() const {
            const auto* canvas = looks->get<Canvas>();
            return canvas && (canvas->isPopup() || canvas->sortingLayer() != "Default");
        }
    };
    std::vector<Shown> screens;
};

// Opens all popups one over the other. The buttons of the newest one can always be pressed.
TEST_F(EveryPopupTest, OpensBehindNoOther) {
    int popups = 0, buttons = 0;
    for (const Shown& screen : screens) {
        if (!screen.isPopup()) continue;
        // The popup stays open after its turn, so the next one has to lie in front of all those
        // that were opened before it and kept.
        SceneObject& popup = open(*screen.looks);
        ++popups;
        for (const ClickButton* button : popup.getAllBelow<ClickButton>(SceneObject::Which::activeOnly)) {
            EXPECT_EQ(coverOf(popup, button->object()), "") << screen.key << ": " << button->object().path();
            ++buttons;
        }
        // A popup of this layer would rightly cover the ones that follow, so it can't stay in the
        // pile.
        if (popup.get<Canvas>()->sortingLayer() == OVER_POPUPS_LAYER) popup.destroy();
    }
    // Without packs the loop would run over nothing and pass. These lower bounds make such an
    // empty run fail.
    EXPECT_GT(popups, 100);
    EXPECT_GT(buttons, 300);
}

// Each popup is tried twice: with a question that opens after it, and with one that was open before.
TEST_F(EveryPopupTest, AnswersTheBackKeyWhileItLiesInFront) {
    const auto question = std::ranges::find(screens, "Assets/Bundles/popup/EarnStarsInfo", &Shown::key);
    // The test has to stop here if the question is missing, because `question` is dereferenced
    // below.
    ASSERT_NE(question, screens.end());
    const auto popupOf = [](const SceneObject* object) {
        while (object->parent()) object = object->parent();
        return object;
    };
    int covering = 0;
    for (const Shown& screen : screens)
        for (const bool opensFirst : {true, false}) {
            if (!screen.isPopup()) continue;
            // The question opens here, before the popup, in the second round only. In the first
            // round it opens two lines further down, after the popup.
            SceneObject* const behind = opensFirst ? nullptr : &open(*question->looks);
            SceneObject& popup = open(*screen.looks);
            SceneObject& asks = behind ? *behind : open(*question->looks);
            const glm::vec2 middle = glm::vec2(scene.shared<Visuals>().screen) / 2.f;
            const SceneObject* const pressed = popupOf(Presses::hit(scene, middle).object);
            // What lies at the middle of the screen decides which of the two is in front. If that
            // one has no active ExitScreen, nobody may answer the key, not even the popup behind
            // it: both sides are then the empty string.
            const bool hasWayOut = pressed->getBelow<ExitScreen>(SceneObject::Which::activeOnly) != nullptr;
            const Component* const answers = scene.shared<ExitScreens>().PeekExitScreenZ(scene);
            EXPECT_EQ(answers ? popupOf(&answers->object())->name() : "", hasWayOut ? pressed->name() : "")
                << screen.key << (opensFirst ? " opens first" : " opens last");
            // Counts the rounds in which the tested popup itself was in front. Otherwise the test
            // could pass with the question on top each time.
            covering += pressed == &popup;
            // Both go at once, so the next round's hit and its search for an ExitScreen can't find
            // them.
            popup.destroyNow();
            asks.destroyNow();
        }
    EXPECT_GT(covering, 100);
}

// On a long phone with a notch, which may be at either end of the screen.
TEST_F(EveryPopupTest, KeepsItsButtonsClearOfANotch) {
    constexpr int width = 2400, height = 1080, notch = 120;
    scene.shared<Visuals>().screen = {width, height};
    // The free area begins at 120 and is 2400 - 2 * 120 = 2160 wide, so it ends at 2280. Keeping
    // both ends free covers either way of holding the phone.
    scene.shared<ShownScreen>() = {width, height, {notch, 0, width - 2 * notch, height}};
    int buttons = 0;
    for (const Shown& screen : screens) {
        SceneObject& shown = open(*screen.looks);
        leaveOnlyPicture(shown);
        // The layouts and the motions that are still on get 40 frames to run before anything is
        // measured.
        frames(40);
        const Canvas& canvas = *shown.get<Canvas>();
        for (const ClickButton* button : shown.getAllBelow<ClickButton>(SceneObject::Which::activeOnly)) {
            const auto corners = button->object().worldCorners();
            const float left = canvas.worldToScreen(corners[0]).x, right = canvas.worldToScreen(corners[2]).x;
            // A button wider than half the screen, here 1200 pixels, may reach under the notch,
            // and one inside a ScrollView moves with the scrolling. Neither is counted.
            if (right - left > width / 2 || button->object().getAbove<ScrollView>()) continue;
            EXPECT_TRUE(left >= notch && right <= width - notch)
                << screen.key << ": " << button->object().path() << " from " << left << " to " << right;
            ++buttons;
        }
        shown.destroyNow();
    }
    EXPECT_GT(buttons, 300);
}

// Wherever a screen has been opened, on a tablet, a television or a long phone, it looks the same once the
// window has the same size. Its motions go on meanwhile.
TEST_F(EveryPopupTest, FitsAWindowThatChanges) {
    constexpr glm::ivec2 sizes[] = {{960, 720}, {1280, 720}, {1600, 720}};
    const auto show = [this](const glm::ivec2& size) {
        scene.shared<Visuals>().screen = size;
        scene.shared<ShownScreen>() = {size.x, size.y, {0, 0, size.x, size.y}};
    };
    const auto places = [](SceneObject& screen) {
        std::map<std::string, glm::vec2> all;
        const Canvas& canvas = *screen.get<Canvas>();
        int number = 0;
        // The number goes up with each corner, so parts with the same path still get keys of their
        // own, such as "A/B 1" and "A/B 2" for one part and "A/B 3" and "A/B 4" for its twin. The
        // keys match between two runs only if the same parts are active in the same order.
        screen.walk(SceneObject::Which::activeOnly, [&](SceneObject& part) {
            const auto corners = part.worldCorners();
            for (const int corner : {0, 2})
                all[fmt::format("{} {}", part.path(), ++number)] = canvas.worldToScreen(corners[corner]);
            return true;
        });
        return all;
    };
    int compared = 0;
    for (const Shown& screen : screens)
        for (const glm::ivec2& size : sizes) {
            std::optional<std::map<std::string, glm::vec2>> wanted;
            // The first round opens the screen at the final size and so gives the places that the
            // others must match. For 1280 the rounds begin at 1280, 960, 1280 and 1600.
            for (const glm::ivec2& before : {size, sizes[0], sizes[1], sizes[2]}) {
                show(before);
                SceneObject& shown = open(*screen.looks);
                leaveOnlyPicture(shown);
                frames(40);
                show(size);
                frames(5);
                const auto now = places(shown);
                if (!wanted) wanted = now;
                for (const auto& [part, at] : now) {
                    const auto found = wanted->find(part);
                    // One pixel is allowed for rounding. A part that the first round didn't have
                    // is a failure too.
                    if (found == wanted->end() || glm::distance(found->second, at) > 1) {
                        ADD_FAILURE()
                            << screen.key << " from " << before.x << " to " << size.x << ": " << part;
                        // One difference usually brings many others with it, so only the first is
                        // reported for each round.
                        break;
                    }
                    ++compared;
                }
                shown.destroyNow();
            }
        }
    EXPECT_GT(compared, 10'000);
}

// The buttons of all screens, pressed beside their middle on a phone that is 145 mm wide.
TEST_F(EveryPopupTest, AnswersAThumb) {
    constexpr float strays = 1.5f;  // by how many millimetres the thumb misses; the standard deviation
    constexpr int thumb = 1, tapsOnEach = 20;
    scene.shared<Visuals>().screen = {1560, 720};
    // 1560 pixels at 274 to the inch are 5.69 inches, or about 145 mm. A millimetre is then nearly
    // 10.8 pixels, and the thumb's deviation about 16.
    presses.setDpi(274);
    // The seed is fixed, so the same misses come again at each run and a failure can be repeated.
    std::mt19937 random(1);
    std::normal_distribution<float> miss(0, strays * presses.millimetre());
    int taps = 0, unanswered = 0, wrong = 0;
    std::string worst;
    for (const Shown& screen : screens) {
        if (!screen.looks->get<Canvas>()) continue;
        SceneObject& shown = open(*screen.looks);
        leaveOnlyPicture(shown);
        frames(40);
        const SceneObject* clicked = nullptr;
        const auto buttons = shown.getAllBelow<ClickButton>(SceneObject::Which::activeOnly);
        // The handlers write to `clicked`, which belongs to this round of the loop. The screen is
        // destroyed, and a frame run, before the round ends.
        for (ClickButton* button : buttons)
            button->OnClick.connect([&clicked, button] { clicked = &button->object(); });
        for (const ClickButton* button : buttons) {
            const SceneObject& object = button->object();
            // A button that takes no clicks, or whose own middle belongs to something else, can't
            // be expected to answer a thumb.
            if (!button->takesClicks() ||
                Presses::clickedBy(Presses::hit(scene, screenPlace(object)).object) != &object)
                continue;
            int missed = 0;
            for (int i = 0; i < tapsOnEach; ++i) {
                clicked = nullptr;
                const glm::vec2 at = screenPlace(object) + glm::vec2(miss(random), miss(random));
                while (scene.shared<HastyTaps>().drops(scene, at, thumb)) frame();
                input.press(at, thumb);
                for (int held = 0; held < 3; ++held) frame(0.05);
                input.release(thumb);
                frames(2);
                ++taps;
                // A tap that another button answers isn't missed but wrong, so no tap is in both
                // counts.
                missed += clicked ? 0 : 1;
                wrong += clicked && clicked != &object ? 1 : 0;
            }
            unanswered += missed;
            // One miss in 20 is left out of the list, which is printed only if the whole share is
            // too high.
            if (missed > 1) worst += fmt::format("{:3} of {}: {}\n", missed, tapsOnEach, object.path());
        }
        shown.destroy();
        frame();
    }
    std::cout << fmt::format("{} taps: {:.1f} % unanswered, {:.1f} % answered by another button\n", taps,
        100.0 * unanswered / taps, 100.0 * wrong / taps);
    // With 20 taps on each, this asks for more than 250 buttons. At 5000 taps the limits below
    // would be 100 unanswered and 25 wrong.
    EXPECT_GT(taps, 5000);
    EXPECT_LT(unanswered, 0.02 * taps) << worst;
    EXPECT_LT(wrong, 0.005 * taps);
}

}  // namespace
