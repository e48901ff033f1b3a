// Measures how long a new player waits: from the first screen until the first board takes a tap, and from the
// end of each board until the next one does. Three people play: one reads all, one skips what is told, one
// only wants to play on.

#include "GameStage.h"

#include "Board.h"
#include "LevelPlayer.h"
#include "base/Log.h"
#include "base/Usage.h"
#include "level/LevelManager.h"
#include "level/StockBooster.h"
#include "text/Text.h"
#include "ui/Text.h"
#include "widgets/ClickButton.h"
#include "widgets/KeyBoardPluginComponent.h"

#include <fmt/format.h>

#include <cstdio>
#include <ranges>

namespace {

struct Way {
    std::string_view name;
    Seconds waits = 0;  // how long a player waits for a better button before he presses this one
};

struct Habit {
    std::string_view name;
    bool reads = false;
    std::vector<Way> prefers = {};
};

// Buttons that all players press as soon as they are there. A player first looks for one of the `answers`,
// then for the buttons of his own habit, and last for one of the `ways`.
constexpr std::string_view closesQuests = "QuestPopupV4(Clone)/Panel/Button",
                           closesTip = "CanvasLoadingBetweenLevelsTip(Clone)/Backdrop";
constexpr Way answers[] = {{"UpdateButton"}, {"ButtonV"}, {"ButtonOK"}},
              ways[] = {{"TransparentButton"}, {"TutorialBuble(Clone)/Button"}, {"ButtonContinue"},
                  {"ButtonReward"}, {"ButtonDoIt"}, {closesQuests, 2.5}, {"ButtonPlay"}, {"ButtonPlayHard"},
                  {"ButtonQuest"}, {"ButtonClose"}, {"dailyBonus(Clone)/Panel/Button"}};

const Habit habits[] = {
    {"reads all", true},
    {"skips", false, {{"ButtonSkip"}, {"SkipButton"}, {closesTip}}},
    {"plays on", false, {{"ButtonSkip"}, {"SkipButton"}, {closesTip}, {"ButtonPlay"}, {closesQuests}}},
};

class Newcomer {
public:
    Newcomer(GameStage& stage, const Habit& habit, bool tells)
        : m_stage(stage), m_tells(tells), m_habit(habit), m_level(stage.driver) {}

    void play(int levels) {
        for (int level = 1; level <= levels; ++level) {
            const Seconds from = now();
            m_taps = 0;
            reachBoard();
            fmt::print("{:>12}  {:>2}  {:5.1f} s  {:2} taps\n", m_habit.name, level, now() - from, m_taps);
            std::fflush(stdout);
            m_level.win();  // nobody loses here, since only the time between the boards counts
        }
    }

private:
    [[nodiscard]] Seconds now() const { return m_stage.engine.clock.real(); }

    [[nodiscard]] bool boardTakesTaps() const {
        LevelManager* level = LevelManager::of(m_stage.engine.scene);
        return level && level->board() && !level->board()->IsGameFinished() &&
               (level->boardRests() || m_stage.shown("Hand_Tap(Clone)"));
    }

    void reachBoard() {
        constexpr Seconds longest = 400;
        Seconds looked = 0;
        std::string shown, pressed;
        for (const Seconds begin = now(); !boardTakesTaps();) {
            if (now() - begin > longest) throw std::runtime_error("there is never a board: " + shown);
            m_stage.driver.wait(Driver::frame);
            if (auto* name = m_stage.engine.scene.get<KeyBoardPluginComponent>();
                name && name->text().empty())
                name->setText("Mia");
            const auto [button, waits] = toPress();
            const std::string text = button ? button->path() + " " + words() : "";
            if (text != shown) {
                looked = 0;
                shown = text;
            }
            if (text.empty()) pressed.clear();
            looked += Driver::frame;
            if (!button || text == pressed || looked < waits + timeToAnswer()) continue;
            if (m_tells) fmt::print("{:20.1f}  {}\n", now() - begin, text);
            m_stage.driver.picture(fmt::format("{:.0f} s", now()));
            if (button->name() == "ButtonQuest") m_starsShown = stars();
            m_stage.driver.press(*button);
            pressed = text;  // he sees what his press does before he presses again
            ++m_taps;
        }
        m_stage.driver.wait(timeToAnswer());
    }

    [[nodiscard]] std::pair<const SceneObject*, Seconds> toPress() const {
        if (!m_stage.engine.presses.on()) return {};
        std::vector<Way> buttons(std::begin(answers), std::end(answers));
        if (m_habit.reads && stars() > 0 && stars() != m_starsShown) buttons.push_back({"ButtonQuest"});
        buttons.insert(buttons.end(), m_habit.prefers.begin(), m_habit.prefers.end());
        buttons.insert(buttons.end(), std::begin(ways), std::end(ways));
        for (const auto& [name, waits] : buttons)
            if (const SceneObject* button = m_stage.driver.pressable(name)) {
                const auto* click = button->get<ClickButton>();
                if (!click || click->interactable()) return {button, waits};
                if (name == "ButtonV") return {m_stage.driver.pressable("Toggle2"), 0};
            }
        for (const StockBooster& booster : stockBoosters()) {
            if (!booster.chosenBeforeLevel) continue;
            const std::string holder = fmt::format("BoosterHolder{}", booster.slot);
            if (const SceneObject* button = m_stage.driver.pressable(holder)) return {button, 0};
        }
        return {};
    }

    [[nodiscard]] int stars() const { return m_stage.valueOf(WhiteboardPredefinedId::STARS); }

    // The texts that a dialog and a lesson show now.
    [[nodiscard]] std::string words() const {
        std::string words;
        for (const std::string_view holder : {"bg_text", "TutorialBuble(Clone)"})
            if (m_stage.shown(holder)) words += m_stage.textOf(holder);
        return words;
    }
    [[nodiscard]] Seconds timeToAnswer() const {
        constexpr Seconds toNotice = 0.6, eachLetter = 0.05, aPopup = 1.5;
        const std::string said = m_habit.reads ? words() : "";
        return toNotice + (!m_habit.reads    ? 0
                              : said.empty() ? aPopup
                                             : eachLetter * static_cast<Seconds>(said.size()));
    }

    GameStage& m_stage;
    const bool m_tells;
    const Habit& m_habit;
    LevelPlayer m_level;
    int m_taps = 0;
    int m_starsShown = 0;  // his stars when he last opened the quests by himself
};

}  // namespace

constexpr Usage usage{.leastWords = 1, .ways = R"(
pace 10                 all three, ten levels
pace 3 "reads all" FOLDER 1560x720      one of them, with each press and a picture of what he saw then
)"};

int main(int argc, char** argv) {
    if (const auto done = usage.answer(argc, argv)) return *done;
    const std::string_view which = argc > 2 ? argv[2] : "";
    if (!which.empty() && std::ranges::find(habits, which, &Habit::name) == std::end(habits))
        return usage.refuse();
    ScreenSettings screen{.width = 780, .height = 360};
    if (argc > 4) std::sscanf(argv[4], "%dx%d", &screen.width, &screen.height);
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    setConsoleLogLevel(LogLevel::error);
    for (const Habit& habit : habits) {
        if (!which.empty() && which != habit.name) continue;
        GameStage stage({.pictures = argc > 4 ? argv[3] : "",
            .screen = screen,
            .firstScreen = true,
            .agreed = false,
            .lessons = true,
            .story = true});
        Newcomer(stage, habit, !which.empty()).play(std::atoi(argv[1]));
    }
}
