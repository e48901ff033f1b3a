// Takes a picture of each level as the player first sees it, one level after another: with what is said of
// new things, if there are any. Of a level that isn't among the game's, also what the screen before it asks
// for. Or of all lessons, step by step.

#include "GameStage.h"

#include "LevelFiles.h"
#include "LevelMoments.h"
#include "LevelPlayer.h"
#include "OwnFolders.h"
#include "TextFaults.h"
#include "base/Usage.h"
#include "lessons/LevelTutorials.h"
#include "level/LevelManager.h"
#include "player/ids/BoosterIds.h"
#include "text/Text.h"

#include <fmt/format.h>

#include <cstdio>
#include <set>

namespace {

// Plays one game in which level after level is started, looked at and counted as won without being
// played to its end. What the player has been taught therefore builds up from call to call, and
// the order of the calls decides which lessons appear.
class Reader {
public:
    explicit Reader(const GameStageOptions& options) : m_stage(options) {}

    // How much is pictured: nothing, the board at rest, the goals and then the board, or each step
    // of the lessons.
    enum class Looks { no, atBoard, atGoalsToo, atLessons };
    void meet(int number, const Path& file, Looks looks) {
        const std::optional<std::string> text = readTextFile(file);
        if (!text) throw std::runtime_error("there is no level " + file.string());
        const std::string name = file.stem().string();
        m_stage.set(WhiteboardPredefinedId::CURRENT_LEVEL, number);
        // Only a game that isn't in a level yet has to switch to one. Later calls replace the
        // level within the same screen.
        if (!m_stage.game().feature<LevelManager>())
            m_stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
        LevelManager& level = m_stage.levelManager();
        Driver& driver = m_stage.driver;
        const auto start = [&] {
            level.DestroyCurrentLevel();
            level.StartLevel(readLevelText(*text, name), {}, {}, CoreGameType::Regular, nullptr);
        };
        const auto waitForBoard = [&] {
            // A lesson may lead before the board rests, and then the board waits for the player,
            // so either one ends the wait.
            driver.waitFor("the board", [&] { return level.boardRests() || leads(); });
        };
        start();
        if (looks == Looks::atGoalsToo) {
            // This must come before waitForBoard, by whose end the goals have gone again.
            driver.wait(0.6);  // the screen with the goals has come in, and not begun to leave
            driver.picture(name + " asks");
        }
        waitForBoard();
        if (looks == Looks::atLessons) {
            const std::string picture = fmt::format("{} {}", number, name);
            // Counts the texts known before the lesson, to see whether a try brought new ones. If
            // 3 were known and the lesson adds 2, then 3 is less than 5 and the level starts
            // again; if that try adds none, 5 is compared with 5 and the loop ends.
            std::size_t before = m_said.size();
            showLesson(picture);
            if (number == levelWithPearl) showPearl(picture);
            // Of two things that are new, the second is explained at the next try.
            while (std::exchange(before, m_said.size()) < m_said.size()) {
                start();
                waitForBoard();
                showLesson(picture);
            }
        } else if (looks != Looks::no) {
            driver.wait(1);
            driver.picture(fmt::format("{} {}{}", number, name, leads() ? " says" : ""));
        }
        // Tells the game that the level is won, so that the next one meets a player who has this
        // behind him. It is done for levels without a picture, too.
        m_stage.game().levelMoments.won(level.played());
    }
    void givePickaxe() {  // its lesson asks for one
        m_stage.set(PICKAXE_ENABLED, 1);
        m_stage.set(WhiteboardPredefinedId::PICKAXE_COUNT, 1);
    }

private:
    static constexpr int levelWithPearl = 5;

    bool leads() { return m_stage.game().feature<LevelTutorials>()->anyLeads(); }

    void showLesson(const std::string& name) {
        constexpr Seconds read = 1, untilNext = 3;
        m_stage.driver.wait(read);
        // Each round does what the lesson asks for and gives the next step time to come, until no
        // lesson leads any more.
        while (leads()) {
            const bool speaks = m_stage.shown("TutorialBuble(Clone)");
            // A text is pictured and checked only the first time it is said, in whichever level
            // that is. A step without a speech bubble is followed without a picture.
            if (speaks && m_said.insert(m_stage.textOf("TutorialBuble(Clone)")).second) {
                m_stage.driver.picture(name);
                for (const std::string& fault : textFaults(m_stage.engine.scene))
                    fmt::print("{}: {}\n", name, fault);
            }
            LevelPlayer(m_stage.driver).followLesson();
            m_stage.driver.wait(untilNext);
        }
    }
    // The pearl's lesson waits for a power-up that goes off.
    void showPearl(const std::string& name) {
        Quorb::Board& board = *m_stage.levelManager().board();
        // Sets off the first power-up on the board. If there is none, at() throws and the program
        // ends with an error.
        LevelPlayer(m_stage.driver).tap(board.powerUps().getActivePowerUpExistOnBoard().at(0)->m_coord);
        m_stage.driver.waitFor("the pearl's lesson", [this] { return leads(); });
        showLesson(name);
    }

    GameStage m_stage;
    // All texts that lessons have said so far, in all levels. Its growth tells meet whether to
    // start a level once more.
    std::set<std::string> m_said;
};

}  // namespace

constexpr Usage usage{.leastWords = 3, .ways = R"(
level_pictures FOLDER 61 80 2400x1080                       from the 61st level to the 80th
level_pictures FOLDER tests/levels/beach.level 2400x1080    a file's level, for a player who knows none of its pieces
level_pictures FOLDER lessons 2400x1080                     each step of every lesson, and which texts are hard to read
level_pictures FOLDER lessons 2400x1080 15                  in German, as all of these: numbers as in SupportedLanguage.json
)"};

int main(int argc, char** argv) try {
    if (const auto done = usage.answer(argc, argv)) return *done;
    std::vector<std::string> words(argv + 1, argv + argc);
    // A plain number at the end is the language. It is taken off, so that the size of the picture
    // is the last word in every form of the call.
    const std::optional<int> language = numberFrom<int>(words.back());
    if (language) words.pop_back();
    int width = 0, height = 0;
    if (words.size() < 3 || words.size() > 4 ||
        std::sscanf(words.back().c_str(), "%dx%d", &width, &height) != 2 || width < 1 || height < 1)
        return usage.refuse();
    const Path levels = contentFolder() / "levels";
    const std::vector<std::string> names = splitLines(readTextFile(levels / "LevelsDescriptor.txt").value());
    const bool lessons = words[1] == "lessons";
    const int last = static_cast<int>(names.size());
    // A word that is no number becomes 0, which the check below refuses for a range. With a
    // level's file both may be 0, as that way returns before they are used.
    const int from = lessons ? 1 : numberFrom<int>(words[1]).value_or(0);
    const int to = lessons ? last : numberFrom<int>(words[2]).value_or(0);
    if (words.size() == 4 && (from < 1 || to < from || to > last))
        throw std::runtime_error(
            fmt::format("there are no levels from {} to {}: they go from 1 to {}", words[1], words[2], last));
    Reader reader({.pictures = words[0],
        .screen = {.width = width, .height = height},
        .lessons = true,
        .language = static_cast<SystemLanguage>(language.value_or(int(SystemLanguage::English)))});
    if (words.size() == 3 && !lessons) {
        constexpr int withoutLesson = 20;  // a number at which the game teaches nothing else
        reader.meet(withoutLesson, words[1], Reader::Looks::atGoalsToo);
        return 0;
    }
    if (lessons) reader.givePickaxe();
    // Starts at 1 even if the pictures begin later, so that the player has learnt what he would
    // know by then. For 61 to 80, the first 60 levels are started and won without a picture.
    for (int number = 1; number <= to; ++number)
        reader.meet(number, levels / (names[static_cast<std::size_t>(number) - 1] + ".level"),
            lessons          ? Reader::Looks::atLessons
            : number >= from ? Reader::Looks::atBoard
                             : Reader::Looks::no);
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
