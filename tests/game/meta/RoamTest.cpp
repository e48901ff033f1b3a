#include "game/scenes/SceneStage.h"

#include "OwnFolders.h"
#include "base/Random.h"
#include "meta/MetagameItem.h"
#include "packs/Pack.h"
#include "player/ids/ShopIds.h"
#include "player/ids/StoryIds.h"
#include "popups/ExitScreen.h"
#include "popups/MovingCameraBlocker.h"
#include "popups/PopupsManager.h"
#include "quests/Quest.h"
#include "render/Visuals.h"
#include "text/Text.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

using enum WhiteboardPredefinedId;

// Tries everything on the islands, in any order. Scenes, popups and journeys that take the display or the
// camera from the player must give them back, even if something else comes in between.
class Roaming : public testing::TestWithParam<int>, protected SceneStage {
public:
    Roaming() : SceneStage({.fetched = true, .wholeIsland = true}) {
        for (const std::string_view key : m_shipped->keys())
            if (constexpr std::string_view scene = "Assets/Bundles/Quest/QuestData/Configs_";
                key.starts_with(scene))
                m_scenes.emplace_back(
                    *numberFrom<int>(key.substr(scene.size(), key.find('.') - scene.size())), key);
        // The opening waits until its level is won, and nobody wins one here.
        std::erase_if(m_scenes, [](const auto& scene) { return scene.first == 100000; });
        begin();
    }

    void begin() {
        set(QUEST_AREA, lastArea);
        set(MAP_TUTORIAL_COMPLETED, 1);
        set(COINS, 5000);
        set(LIVES, 5);
        set(LOYALTY_RESET_TIME, std::numeric_limits<int>::max());  // today's present is taken
        for (const char* item : {"Hut", "Well", "HullHouse", "Hammocks"})
            game().whiteboard.SetKeyValue(std::string(item) + "_State", 1);
        game().feature<SceneServices>()->steps["Area6Tutorial"] = [this](auto arrived) {
            island().LoadSpecificIsland(2, arrived);
        };
        island().ForceShowMetaUI();
        wait(0.5);
    }
    template <std::size_t count>
    const char* oneOf(const char* const (&names)[count]) {
        return names[random.range(0, static_cast<int>(count))];
    }
    bool tryToPress(std::string_view button) {
        const SceneObject* found = driver.find(button);
        if (found) driver.pressAt(driver.placeOf(*found));
        return found;
    }
    void tapAnywhere(int most) {
        const glm::vec2 screen(engine.scene.shared<Visuals>().screen);
        for (int tap = random.range(0, most + 1); tap > 0; --tap) {
            driver.pressAt({random.range(0.f, screen.x), random.range(0.f, screen.y)});
            wait(random.range(0.f, 0.6f));
        }
    }

    // Things that a player does. Each function only begins something, and returns before it is over.
    void openAPopup() {
        tryToPress(oneOf(
            {"ButtonLives", "ButtonCoins", "ButtonStars", "ButtonSettings", "ButtonMap", "ButtonPlay"}));
        wait(0.5);
        tapAnywhere(2);
    }
    void travel() {
        tryToPress("ButtonMap");
        wait(0.6);
        tryToPress(oneOf(
            {"badgeArea01", "badgeArea05", "badgeArea06", "badgeArea08", "badgeArea09", "badgeArea11"}));
        wait(random.range(0.f, 1.f));
    }
    void watchAScene() {
        if (shown("QuestPlayer")) return;
        const auto& [quest, key] =
            m_scenes[static_cast<std::size_t>(random.range(0, static_cast<int>(m_scenes.size())))];
        if (QuestIDToIsland(quest) != island().ActiveIsland()) return;
        auto steps = readRecord<QuestContentData>(*m_shipped->text(key), key).QuestSteps;
        CinemaPlayer& player = play(std::move(steps[0]), {.Id = quest});
        wait(random.range(0.f, 8.f));
        if (random.range(0, 2) && !over()) player.OnSuperSkip();
    }
    void chooseASkin() {
        const MetagameItem* item = island().GetMetagameItem(oneOf({"Hut", "Well", "HullHouse", "Hammocks"}));
        if (!item) return;
        island().camera()->JumpToTarget(item->object().position());
        wait(0.1);
        const glm::vec2 middle = glm::vec2(engine.scene.shared<Visuals>().screen) / 2.f;
        engine.input.press(middle + glm::vec2(0, 15));
        wait(random.range(0.1f, 1.4f));
        engine.input.release();
        wait(0.3);
        tryToPress(oneOf({"Toggle1", "Toggle2", "Toggle3"}));
        wait(0.1);
        tryToPress(oneOf({"ButtonV", "ButtonX", "Nothing"}));
    }
    void cut() {
        if (game().Mode() != GameMode::Metagame) return;
        game().ReloadGame();
        driver.waitFor("the first screen", [&] { return shown("CanvasSplashScreen(Clone)"); });
        wait(0.2);
        driver.press("ButtonPlay");
        wait(0.5);
        begin();
    }

    // Whether a popup that was open before the scene covers it, so that the player can't reach the
    // scene's dialogs.
    [[nodiscard]] bool coversTheScene() {
        const auto* top =
            dynamic_cast<ExitScreen*>(engine.scene.shared<ExitScreens>().PeekExitScreenZ(engine.scene));
        return shown("QuestPlayer") && top && !top->UseQuitPopup && !top->mustBeAnswered &&
               !top->object().getAbove<CinemaPlayer>();
    }
    // Closes whatever is open, and lets scenes and journeys come to their end.
    void comeToRest() {
        for (int tries = 0; tries < 400; ++tries) {
            wait(0.3);
            if (game().Mode() == GameMode::Core) {
                wait(4);
                if (game().Mode() == GameMode::Core) game().BackFromLevelToMeta();
            } else if (coversTheScene()) {
                driver.pressKey(Key::back);
            } else if (shown("QuestPlayer")) {
                // A name that the scene asks for isn't given.
                for (const char* button :
                    {"ButtonV", "CloseButton", "ButtonOK", "SkipButton", "TransparentButton"})
                    if (tryToPress(button)) break;
            } else if (shown("reloadIsland")) {
                continue;
            } else if (shown("Quit(Clone)")) {
                tryToPress("ButtonNo");
            } else if (shown("CanvasChangeItem(Clone)")) {
                tryToPress("ButtonX");
            } else if (!game().popups.IsEmpty()) {
                driver.pressKey(Key::back);
            } else {
                return;
            }
        }
        ADD_FAILURE() << "something never ends";
    }
    void expectFreedom(const std::string& after) {
        EXPECT_TRUE(island().display().IsMetagameUIActive()) << after;
        EXPECT_TRUE(shown("ButtonPlay") || shown("ButtonPlayHard")) << after;
        EXPECT_TRUE(engine.scene.shared<MovingCameraBlocker>().IsEnabled()) << after;
        island().camera()->JumpToTarget({10, 0, 10});
        wait(0.2);
        const glm::vec3 before = island().camera()->GetCameraPosition();
        driver.drag({120, 90}, {200, 110}, 0.2);
        EXPECT_GT(glm::distance(island().camera()->GetCameraPosition(), before), 0.3f) << after;
        wait(0.5);
        tryToPress("ButtonStars");
        wait(0.5);
        EXPECT_TRUE(shown("EarnStarsInfo(Clone)")) << after;
        comeToRest();
    }

    LooseRandom random{static_cast<std::uint32_t>(GetParam())};

private:
    std::shared_ptr<Pack> m_shipped = Pack::open(programFolder() / "content/ballance.uab");
    std::vector<std::pair<int, std::string>> m_scenes;
};

INSTANTIATE_TEST_SUITE_P(Seed, Roaming, testing::Range(11, 16));

TEST_P(Roaming, TheDisplayAndTheCameraAreFreeAgainWhateverCameInBetween) {
    struct {
        const char* name;
        void (Roaming::*what)();
    } const deeds[] = {{"a popup", &Roaming::openAPopup}, {"a journey", &Roaming::travel},
        {"a scene", &Roaming::watchAScene}, {"a choice of skins", &Roaming::chooseASkin},
        {"a cut", &Roaming::cut}};
    std::string done;
    for (int i = 0; i < 7 && !HasFailure(); ++i) {
        for (int together = random.range(1, 4); together > 0; --together) {
            const auto& deed = deeds[random.range(0, static_cast<int>(std::size(deeds)))];
            done += fmt::format(", {}", deed.name);
            (this->*deed.what)();
        }
        comeToRest();
        expectFreedom(done);
        done.clear();
    }
}

}  // namespace
