/*
 * Plays the lessons through simulated presses on a game stage and checks what the player sees,
 * which presses count and what they cost. LessonTest runs the same scenarios for a table of
 * lessons: play() puts a prepared board into the level, and expectFreePlay() ends a scenario by
 * showing that a tap costs a move again. The tests after it build stages of their own for the
 * pearl, the pickaxe button and the speech bubbles. Progress and boosters are whiteboard values,
 * which are set before the level starts because the choice of lesson depends on them.
 */
#include "GameStage.h"

#include "Board.h"
#include "LevelMoments.h"
#include "LevelPlayer.h"
#include "catalogue/BlockTypes.h"
#include "catalogue/FallingTypes.h"
#include "design/LevelPicture.h"
#include "lessons/BlockersTutorial.h"
#include "lessons/LevelTutorials.h"
#include "level/LevelManager.h"
#include "player/ids/BoosterIds.h"
#include "render/SpriteRenderer.h"
#include "render/Visuals.h"
#include "render/Window.h"
#include "ui/Canvas.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace {

using enum WhiteboardPredefinedId;

// A board of its own for each lesson, with the tiles that it asks for.
struct Lessons {
    const char* name;
    // Steps are the calls of followLesson() until nothing leads any more, and moves is what they
    // cost of the 9 that play() grants. The rocket's lesson takes 3 steps and 2 moves, so 7 moves
    // are left; the pickaxe's costs none.
    int level, steps, moves;
    const char* board;
    // Lets a failing test print the lesson's name in place of the struct's raw bytes.
    friend void PrintTo(const Lessons& lessons, std::ostream* out) { *out << lessons.name; }
};
// In each board a pair of Y lies at the left end of row 6, counted from 0 at the top. The test
// that taps beside the lesson relies on that place, so a new board needs such a pair there too.
constexpr Lessons lessons[] = {
    {"Ball", 1, 3, 1,
        " B  G  B  G  B  G  B  G  B  G\n G  B  G  B  G  B  G  B  G  B\n B  G  B  G  B  G  B  G  B  G\n"
        " G  B  G  B  G  B  G  B  G  B\n B  G  B  G  B  G  B  G  B  G\n G  B  G  B  G  B  R  R  G  B\n"
        " Y  Y  B  G  B  G  B  G  B  G\n"},
    {"Rocket", 2, 3, 2,
        " B  G  B  G  B  G  B  G  B  G\n G  B  G  B  G  B  G  B  G  B\n B  G  B  G  B  G  B  G  B  G\n"
        " G  B  G  B  G  B  G  B  G  B\n B  G  B  G  B  G  B  G  B  G\n G  B  G  B  R  R  R  B  G  B\n"
        " Y  Y  B  G  B  R  R  G  B  G\n B  G  B  G  B  G  B  G  B  G\n"},
    {"Bomb", 4, 3, 2,
        " B  G  B  G  B  G  B  G  B  G\n G  B  G  B  G  B  G  B  G  B\n B  G  B  G  B  G  B  G  B  G\n"
        " G  B  G  B  G  R  R  B  G  B\n B  G  B  G  B  R  R  R  B  G\n G  B  G  B  G  R  R  R  G  B\n"
        " Y  Y  B  G  B  G  B  G  B  G\n"},
    {"Pickaxe", 8, 2, 0,
        " B  G  B  G  B  G  B  G  B  G\n G  B  G  B  G  B  G  B  G  B\n B  G  B  G  B  G  B  G  B  G\n"
        " G  B  G  B  G  B  G  B  G  B\n B  G  B  G  B  G  B  G  B  G\n G  B  G  B  G  B  #  B  G  B\n"
        " Y  Y  B  G  B  G  B  G  B  G\n"},
    {"Pineapples", 12, 1, 1,
        " B  G  B  G  B  G  B  G  B  G\n G  B  G  B  G  B  G  B  G  B\n B  G  B  G  B  G  p  R  R  p\n"
        " G  B  G  B  G  B  G  p  G  B\n B  G  B  G  B  G  B  G  B  G\n G  B  G  B  G  B  G  B  G  B\n"
        " Y  Y  B  G  B  G  B  G  B  G\n"},
};
// Has no R, # or p, so none of the lessons finds what it wants to point at, but there are still
// pairs for the free tap at the end.
constexpr std::string_view withoutCells = " B  G  B  G\n Y  Y  B  G\n B  G  B  G\n";

class LessonTest : public testing::TestWithParam<Lessons>, protected GameStage {
protected:
    LessonTest() : GameStage({.lessons = true}) {
        // Marks STATIC_BLOCK_1 as already explained, so that the # on the pickaxe's board doesn't
        // bring a lesson of its own.
        game().whiteboard.SetKeyValue(Quorb::BlockersTutorial::shownKey(STATIC_BLOCK_1), 1);
        // The lessons before level 8 run without these values. Later checks ask for
        // PICKAXE_ENABLED before they touch the booster's button.
        if (GetParam().level < 8) return;
        set(PICKAXE_ENABLED, 1);
        set(PICKAXE_COUNT, 2);
    }
    void play(std::string_view board) {
        set(CURRENT_LEVEL, GetParam().level);
        // The first call has no level manager yet and enters a level in the regular way to get
        // one. That level's board is then thrown away for the prepared one. Further calls in the
        // same test only change the board.
        if (!game().feature<LevelManager>())
            game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
        levelManager().DestroyCurrentLevel();
        // The seed is fixed so that the tiles falling in are the same in each run. A goal of 90 is
        // so high that the few taps of a lesson don't win the level.
        const std::string level = "seed 5\nmoves 9\ntiles RBGY\nmark # STATIC_BLOCK_1\nmark p "
                                  "PINAPPLE\ncollect 90 BALL_RED\n\nboard\n";
        levelManager().StartLevel(
            readLevelPicture(level + std::string(board), "lesson"), {}, {}, CoreGameType::Regular, nullptr);
        // Either condition will do: a board with a lesson may be held by it before it counts as
        // resting, and a board without one only comes to rest.
        driver.waitFor("the board", [this] { return levelManager().boardRests() || leads(); });
        driver.wait(1);
    }
    bool leads() { return game().feature<LevelTutorials>()->anyLeads(); }
    Quorb::Board& board() { return *levelManager().board(); }
    int moves() { return board().turns().GetTurnsLeft(); }

    // Checks that the lesson is gone, and that the next tap counts.
    void expectFreePlay() {
        // The lesson's last tap may still have pieces falling. The number of moves is read only
        // after they have settled.
        driver.waitFor("a board at rest", [this] { return levelManager().boardRests(); });
        EXPECT_FALSE(leads());
        for (const char* part : {"TutorialBuble(Clone)", "Hand_Tap(Clone)", "DarkAreaPanel(Clone)"})
            EXPECT_FALSE(shown(part)) << part;
        EXPECT_FALSE(board().darkening().isDarkened());
        // The difference must be exactly one. If something invisible still swallowed the tap, the
        // number would stay the same.
        const int before = moves();
        LevelPlayer(driver).play(1);
        driver.wait(0.5);
        EXPECT_EQ(moves(), before - 1);
    }
    LevelPlayer player{driver};
};

TEST_P(LessonTest, LeadsWhoFollowsItToTheEnd) {
    play(GetParam().board);
    ASSERT_TRUE(leads());
    int steps = 0;
    // The limit of 6 ends the loop if a lesson never does. No lesson in the table has more than 3
    // steps, so the comparison below then fails instead of the test hanging.
    for (; steps < 6 && leads(); ++steps) {
        player.followLesson();
        driver.wait(4);
    }
    EXPECT_EQ(steps, GetParam().steps);
    EXPECT_EQ(moves(), 9 - GetParam().moves);
    expectFreePlay();

    // After the lesson, a press beside the board puts the pickaxe away again.
    if (valueOf(PICKAXE_ENABLED) == 0) return;
    EXPECT_EQ(valueOf(PICKAXE_COUNT), 2) << "what is taught is free";
    // While the board moves, a pressed pickaxe only waits for its turn, and the assertion right
    // after the press would fail.
    driver.waitFor("a board at rest", [this] { return levelManager().boardRests(); });
    press("BoosterHolder04");
    ASSERT_TRUE(board().boosters().active());
    // Three pixels from the right and the lower edge, a corner that belongs to neither the board
    // nor the button.
    driver.pressAt({engine.scene.shared<Visuals>().screen.x - 3, 3});
    driver.wait(0.5);
    EXPECT_FALSE(board().boosters().active());
}

TEST_P(LessonTest, LetsNobodyPopAnythingElseYetEndsForWhoTapsEverywhere) {
    play(GetParam().board);
    const int before = moves();
    // In the pickaxe's own lesson this button is the very thing that is asked for, so it is left
    // out there. Of the table's lessons only the pineapples' gets here, as the earlier ones have
    // no pickaxe.
    if (GetParam().name != std::string_view("Pickaxe") && valueOf(PICKAXE_ENABLED) > 0) {
        driver.press("BoosterHolder04");  // the tap that the lesson asks for would be spent on it
        driver.wait(0.5);
        EXPECT_FALSE(board().boosters().active());
    }
    player.tap({0, 6});  // a pair that the lesson isn't about
    driver.wait(1);
    EXPECT_EQ(moves(), before);
    // Presses everywhere except in the top quarter, where the settings are. This is done twice, since a
    // lesson can ask for two presses one after the other.
    const glm::ivec2 screen = engine.scene.shared<Visuals>().screen;
    std::vector<glm::ivec2> places;
    // The places form a grid with steps of 10 pixels. A screen of 480 by 270 gives 48 columns and
    // 20 rows, from y = 5 up to 195, so 960 places.
    for (int x = 5; x < screen.x; x += 10)
        for (int y = 5; y < screen.y * 3 / 4; y += 10) places.push_back({x, y});
    // The order is scattered, yet the fixed seed gives the same one each time, so a failure can be
    // repeated.
    std::ranges::shuffle(places, std::mt19937(7));
    for (int round = 0; round < 2; ++round)
        for (const glm::ivec2 place : places) {
            // Presses must stop as soon as the lesson ends, or they would go on to play the free
            // board. The second round then stops at its first place.
            if (!leads()) break;
            driver.pressAt(place);
            driver.wait(0.3);
        }
    expectFreePlay();
}

TEST_P(LessonTest, StepsAsideWhereItsTilesAreMissing) {
    play(withoutCells);
    EXPECT_FALSE(leads());
    expectFreePlay();
}

TEST_P(LessonTest, ComesAgainUntilItsLevelIsWon) {
    // The second start finds the lesson unfinished and must show it again: merely having begun
    // doesn't count as having been taught.
    for (int tries = 0; tries < 2; ++tries) {
        play(GetParam().board);
        EXPECT_TRUE(leads());
    }
    // The win is reported directly, without reaching the goal. It has to end the lesson that still
    // leads and also keep it from coming back at the next start.
    game().levelMoments.won(levelManager().played());
    EXPECT_FALSE(leads());
    play(GetParam().board);
    EXPECT_FALSE(leads());
    expectFreePlay();
}

TEST_P(LessonTest, LeavesTheBackKeyAlone) {
    play(GetParam().board);
    for (int i = 0; i < 12; ++i) {
        driver.pressKey(Key::back);
        driver.wait(0.5);
    }
    // The back key does what the lesson waits for, or opens the settings. In that case the next press only
    // closes the settings.
    for (int i = 0; i < 12 && leads(); ++i) {
        // After twelve presses the settings may be open or closed. Even rounds go straight on with
        // the lesson, odd ones press back first, so that a lesson covered by the settings gets
        // uncovered.
        if (i % 2 == 1) driver.pressKey(Key::back);
        driver.wait(0.5);
        player.followLesson();
        driver.wait(4);
    }
    expectFreePlay();
}

TEST_P(LessonTest, GoesOnInAChangedWindowWithTheBoardInSight) {
    play(GetParam().board);
    engine.window.resize({480, 360});  // from 16:9 to 4:3
    driver.wait(0.2);
    const SceneObject& plaque = driver.need("panel_score");
    // Corner 2 is the upper right one. The plaque belongs to a canvas and the board to the level's
    // camera, so both are turned into screen positions before they are compared.
    const float rightOfPlaque = plaque.getAbove<Canvas>()->worldToScreen(plaque.worldCorners()[2]).x;
    const auto& places = levelManager().boardView()->drawParams();
    const auto* camera = driver.need("LevelCamera").get<Camera>();
    // Cells have their middle at whole coordinates, so -0.5 is the left edge of column 0.
    EXPECT_GT(camera->worldToScreen(places.boardToLocalSpace(-0.5f, 0, 0)).x, rightOfPlaque);
    while (leads()) {
        player.followLesson();
        driver.wait(4);
    }
    expectFreePlay();
}

INSTANTIATE_TEST_SUITE_P(Lessons, LessonTest, testing::ValuesIn(lessons));

// Only one tile beside the pearl counts for the goal, and the hand points at it.
TEST(PearlLessonTest, EachTileThatIsLitAnswers) {
    constexpr const char* level =
        "seed 5\nmoves 9\npearls\ntiles BGY\ncollect 90 BALL_RED\n\nboard\n"
        " B  G  B  G  B  G\n G  B  G  B  G  B\n B  G  B  G  B  G\n G  B  G  B  G  B\n"
        " B  G  B  R  B  G\n G  B  G  B  G  B\n Y  Y  B  G  B  G\n G  B  G  B  G  B\n";
    GameStage stage({.lessons = true});
    stage.set(CURRENT_LEVEL, 5);
    stage.game().whiteboard.SetKeyValue("QUORB_TUTORIAL_SHOWN_Rainbow Pearl_STEP_1", 1);
    stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
    stage.levelManager().DestroyCurrentLevel();
    stage.levelManager().StartLevel(readLevelPicture(level, "pearl"), {}, {}, CoreGameType::Regular, nullptr);
    LevelPlayer player(stage.driver);
    player.waitForBoard();
    Quorb::Board& board = *stage.levelManager().board();
    // The picture places no RECHARGEABLE piece. The fill has to come before the wait for the
    // lesson and before the search for that piece below.
    board.chibis().addChibyFill(100);
    const auto asks = [&] { return stage.shown("Hand_Tap(Clone)"); };
    stage.driver.waitFor("the lesson", asks);
    player.followLesson();
    stage.driver.waitFor("its second step", asks);
    stage.driver.wait(0.6);

    const auto pearl = std::ranges::find_if(board.grid().slots(), [](const Slot* slot) {
        return slot->m_filledWith && slot->m_filledWith->m_type == EPieceType::RECHARGEABLE;
    });
    const auto beside = (*pearl)->getAdjacentSlots();
    // Takes a neighbour other than the board's single R tile, to which the hand points. Neighbours
    // can be null, hence the check before the type is read.
    const auto other = std::ranges::find_if(
        beside, [](const Slot* slot) { return slot && slot->m_filledWith->m_type != EPieceType::BALL_RED; });
    player.tap((*other)->m_coord);
    stage.driver.wait(3);
    EXPECT_FALSE(stage.game().feature<LevelTutorials>()->anyLeads());
    // The tap was accepted if the pearl has been used up, not merely if the lesson has gone.
    EXPECT_EQ(board.grid().getPieceAmountOnBoard(EPieceType::RECHARGEABLE), 0);
}

// The lesson begins when the first power-up has gone off. A pickaxe that was pressed meanwhile comes first.
TEST(PearlLessonTest, WaitsForAPickaxeThatWaitsForTheBoard) {
    constexpr const char* level =
        "seed 5\nmoves 9\npearls\ntiles BGY\nmark - LINE_1_ROCKET_HORZ\ncollect 90 BALL_RED\n\nboard\n"
        " B  G  B  G  B  G\n G  B  G  B  G  B\n B  G  B  -  B  G\n G  B  G  B  G  B\n Y  Y  B  G  B  G\n";
    GameStage stage({.lessons = true});
    stage.set(CURRENT_LEVEL, 9);
    stage.set(PICKAXE_ENABLED, 1);
    stage.set(PICKAXE_COUNT, 2);
    stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
    stage.levelManager().DestroyCurrentLevel();
    stage.levelManager().StartLevel(readLevelPicture(level, "pearl"), {}, {}, CoreGameType::Regular, nullptr);
    LevelPlayer player(stage.driver);
    player.waitForBoard();
    const auto leads = [&] { return stage.game().feature<LevelTutorials>()->anyLeads(); };
    const auto armed = [&] { return stage.levelManager().board()->boosters().active() != nullptr; };
    stage.driver.setFrame(0.1);  // so long that the lesson and the pickaxe find the board at rest together
    // Sets off the rocket in row 2, column 3. The board is then in motion when the button is
    // pressed, so the pickaxe is remembered but not yet armed.
    player.tap({3, 2});
    stage.driver.press("BoosterHolder04");
    EXPECT_FALSE(armed());
    stage.driver.waitFor("the pickaxe", armed);
    stage.driver.wait(1);
    EXPECT_FALSE(leads());
    // Spends the pickaxe on a tile. Only then is the way free for the lesson, and as this use
    // isn't part of a lesson, the count falls from 2 to 1.
    player.tap({0, 0});
    stage.driver.waitFor("the lesson", leads);
    EXPECT_FALSE(armed());
    EXPECT_EQ(stage.valueOf(PICKAXE_COUNT), 1);
}

TEST(PickaxeLessonTest, TheHandStaysOnThePickaxeInAChangedWindow) {
    GameStage stage({.lessons = true});
    stage.set(CURRENT_LEVEL, 8);
    stage.set(PICKAXE_ENABLED, 1);
    stage.set(PICKAXE_COUNT, 2);
    stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
    stage.driver.waitFor("the hand", [&] { return stage.shown("Hand_Tap(Clone)"); });
    stage.driver.wait(0.5);
    const auto* camera = stage.driver.need("LevelCamera").get<Camera>();
    const auto hand = [&] {  // seen from the pickaxe's middle, in parts of the screen's height
        const glm::vec2 seen(camera->worldToScreen(stage.driver.need("Hand_Tap(Clone)").position()));
        // Dividing by the height makes the distances comparable between windows. The tolerance of
        // 0.03 is about 8 pixels at a height of 270 and about 11 at 360.
        return (seen - stage.driver.placeOf(stage.driver.need("BoosterHolder04"))) / camera->size().y;
    };
    const glm::vec2 before = hand();
    // One window wider than 16:9, one narrower, and then 16:9 itself, one after the other, so that
    // an error which adds up with each change would show as well.
    for (const glm::ivec2 size : {glm::ivec2(600, 270), {480, 360}, {480, 270}}) {
        stage.engine.window.resize(size);
        stage.driver.wait(0.2);
        EXPECT_LT(glm::distance(hand(), before), 0.03f) << size.x;
    }
}

TEST(PickaxeLessonTest, ComesBeforeAPickaxeThatIsPressedAtOnce) {
    GameStage stage({.lessons = true});
    stage.set(CURRENT_LEVEL, 8);
    stage.set(PICKAXE_ENABLED, 1);
    stage.set(PICKAXE_COUNT, 2);
    stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
    // The press has to fall into the short time when presses already count but the lesson hasn't
    // begun. Earlier it would be ignored, and awaitsTool() below proves that it was taken.
    stage.driver.waitFor("presses that count", [&] { return stage.engine.presses.on(); });
    stage.driver.wait(0.1);
    stage.driver.press("BoosterHolder04");
    const LevelTools& tools = stage.levelManager().tools();
    EXPECT_TRUE(tools.awaitsTool());
    stage.driver.waitFor("the lesson", [&] { return stage.game().feature<LevelTutorials>()->anyLeads(); });
    // The lesson drops the waiting pickaxe. This is the reverse of the pearl's lesson, which lets
    // a waiting pickaxe go first.
    EXPECT_FALSE(tools.awaitsTool() || tools.holdsOne());
}

class BubbleTest : public testing::Test, protected GameStage {
protected:
    explicit BubbleTest() : GameStage({.screen = {.width = 640, .height = 360}, .lessons = true}) {}
    // Starts a level with its regular board and returns once its bubble has been up for a second.
    // A level that is still running is left first, so one test can hear several levels in turn.
    void hear(int level) {
        if (game().Mode() == GameMode::Core) game().BackFromLevelToMeta();
        set(CURRENT_LEVEL, level);
        game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
        driver.waitFor("the sentence", [&] { return shown("TutorialBuble(Clone)"); });
        driver.wait(1);
    }
    // Compares in screen positions, since the bubble stands on a canvas and the place in the
    // level's world. Corners 0 and 2 are the lower left and the upper right. A place exactly on
    // the edge doesn't count as covered.
    bool covers(const glm::vec3& place) {
        const SceneObject& bubble = driver.need("TutorialBuble(Clone)/BubleStage");
        const Canvas& canvas = *bubble.getAbove<Canvas>();
        const glm::vec2 low = canvas.worldToScreen(bubble.worldCorners()[0]);
        const glm::vec2 high = canvas.worldToScreen(bubble.worldCorners()[2]);
        const glm::vec2 seen(driver.need("LevelCamera").get<Camera>()->worldToScreen(place));
        return seen.x > low.x && seen.x < high.x && seen.y > low.y && seen.y < high.y;
    }
};

TEST_F(BubbleTest, LeavesTheWaysOutInSight) {
    engine.window.resize({640, 480});   // there is less room beside a tablet's board
    for (const int level : {83, 86}) {  // jars and blowfish
        hear(level);
        const auto& places = levelManager().boardView()->drawParams();
        // Row numbers grow downwards, so 0.7 lies below the middle of the lowest cell and 0.2
        // below its edge. For the cell (4, 8) the place is (4, 8.7).
        for (const Slot* slot : levelManager().board()->grid().lowest())
            EXPECT_FALSE(covers(places.boardToLocalSpace(slot->m_coord.x, slot->m_coord.y + 0.7f, 0)))
                << level << ", column " << slot->x();
    }
}

// On a long phone the goals lie farther from the board.
TEST_F(BubbleTest, LeavesTheGoalsInSightWhenTheWindowBecomesNarrower) {
    // The bubble is first placed for the wide window and then has to find a new place when the
    // window shrinks. Starting in the narrow one wouldn't test that.
    engine.window.resize({800, 360});
    hear(41);
    engine.window.resize({640, 360});
    driver.wait(0.2);
    const auto goals = driver.need("panel_score").worldCorners();
    // Checks 21 points from one end of the edge to the other, each a twentieth of its length
    // apart, as a bubble could cover the middle and leave both corners free.
    for (int part = 0; part <= 20; ++part)
        EXPECT_FALSE(covers(glm::mix(goals[2], goals[3], static_cast<float>(part) / 20)))
            << "along their right edge, part " << part;
}

TEST_F(BubbleTest, GoesByItsArrowAlsoAtTheScreensEdge) {
    for (const int level : {7, 83, 112}) {
        hear(level);
        // A single step has to be enough to send the bubble away, wherever it stands on the
        // screen.
        LevelPlayer(driver).followLesson();
        driver.wait(0.5);
        EXPECT_FALSE(shown("TutorialBuble(Clone)")) << level;
    }
}

TEST_F(BubbleTest, StandsBesideTheShellThatItSpeaksOf) {
    set(CURRENT_LEVEL, 5);
    game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
    LevelPlayer player(driver);
    player.waitForBoard();
    player.tap({5, 3});  // a bomb
    driver.waitFor("the sentence", [&] { return shown("TutorialBuble(Clone)"); });
    driver.wait(1);
    const float middle = driver.placeOf(driver.need("TutorialBuble(Clone)/BubleStage")).x;
    // The screen is 640 wide in this fixture, so the bubble's middle must lie beyond 320.
    EXPECT_GT(middle, 640 / 2) << "the goals are on the other side";
}

TEST_F(BubbleTest, LeavesThePinsOfAMapInSight) {
    hear(118);
    int pins = 0;
    levelManager().boardObject()->walk(SceneObject::Which::activeOnly, [&](SceneObject& each) {
        if (each.name() != "pin(Clone)") return true;
        const Bounds pin = each.getBelow<SpriteRenderer>()->bounds();
        // The point checked is the middle of the upper edge of the pin's picture.
        EXPECT_FALSE(covers({pin.centre().x, pin.max.y, 0})) << "pin " << pins;
        ++pins;
        return true;
    });
    // Without this count the test would also pass if no pin were found, because then nothing would
    // have been checked.
    EXPECT_EQ(pins, 4);
}

TEST(SentenceTest, IsSaidOnceThoughItsLevelIsntWon) {
    GameStage stage({.lessons = true});
    stage.set(CURRENT_LEVEL, 16);  // cages, with acorns in them
    // The acorns count as explained, so that only the sentence about the cages is left to come.
    stage.game().whiteboard.SetKeyValue(Quorb::BlockersTutorial::shownKey(ACORN_2), 1);
    // Starts the level anew, leaving a running one without a win, and tells whether a bubble is up
    // a second after the board is ready.
    const auto begin = [&stage] {
        if (stage.game().Mode() == GameMode::Core) stage.game().BackFromLevelToMeta();
        stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
        stage.driver.waitFor("the board", [&stage] {
            return stage.levelManager().boardRests() || stage.game().feature<LevelTutorials>()->anyLeads();
        });
        stage.driver.wait(1);
        return stage.shown("TutorialBuble(Clone)");
    };
    EXPECT_TRUE(begin());
    EXPECT_TRUE(begin());  // the player hasn't pressed the sentence away yet
    LevelPlayer(stage.driver).followLesson();
    stage.driver.wait(1);
    // Pressing the sentence away is enough to end it for good. The lessons with steps differ, as
    // they come again until their level is won.
    EXPECT_FALSE(begin());
}

TEST(SentenceTest, FollowsTheLessonOfTheSameLevel) {
    GameStage stage({.lessons = true});
    stage.set(CURRENT_LEVEL, 12);  // pineapples, and portals
    stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
    // The lesson and the sentence use a bubble of the same name, so only the text tells them
    // apart. The text is read only while a bubble is shown.
    const auto says = [&](std::string_view word) {
        constexpr std::string_view bubble = "TutorialBuble(Clone)";
        return stage.shown(bubble) && stage.textOf(bubble).find(word) != std::string::npos;
    };
    stage.driver.waitFor("the lesson", [&] { return says("pineapple"); });
    // The sentence about the portals must wait for this step. Both belong to level 12, and the
    // lesson goes first.
    LevelPlayer(stage.driver).followLesson();
    stage.driver.waitFor("the sentence", [&] { return says("portal"); });
}

}  // namespace
