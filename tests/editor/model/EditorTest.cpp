#include "model/Editor.h"

#include "OwnFolders.h"
#include "base/Log.h"
#include "base/Random.h"
#include "catalogue/BlockTypes.h"
#include "catalogue/CoverTypes.h"
#include "catalogue/CreatureTypes.h"
#include "catalogue/FallingTypes.h"
#include "design/LevelPicture.h"
#include "files/Files.h"
#include "model/Numbers.h"
#include "model/Tools.h"
#include "run/LevelRunner.h"

#include <gmock/gmock.h>

#include <filesystem>

using enum EPieceType;
using Quorb::Editor;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The warnings and errors that the game logs when it makes a board of a level.
std::vector<std::string> complaints(const std::string& json) {
    std::vector<std::string> heard;
    const int sink = addLogSink([&](LogLevel level, const std::string& message) {
        if (level >= LogLevel::warning) heard.push_back(message);
    });
    try {
        LevelRunner level(Level::FromJson(json), 1);
        level.frame();
    } catch (const std::exception& error) {
        heard.emplace_back(error.what());
    }
    removeLogSink(sink);
    return heard;
}

std::vector<std::filesystem::path> allLevels() {
    std::vector<std::filesystem::path> found;
    for (const Path& folder : {contentFolder() / "levels", testsFolder() / "levels"})
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.path().extension() == ".level") found.push_back(entry.path());
    return found;
}

// Puts a level into a standard form, so that levels from different files can be compared. Different files can
// mean the same level: a list that is missing equals another one, some cells are hidden below larger pieces,
// and some orders don't matter.
Level said(Level level) {
    ChanceCollection chances;
    chances.FromLevel(level);
    chances.ToLevel(level);
    std::ranges::sort(*level.goals, {}, &Goal::type);
    std::ranges::sort(*level.powerUps, {}, &PowerUp::type);
    Editor editor;
    editor.Init(level);
    for (int x = 0; x < editor.width(); ++x)
        for (int y = 0; y < editor.height(); ++y) {
            if (!editor.slot({x, y})) continue;
            auto& cell = (*level.slots)[static_cast<std::size_t>(x)][static_cast<std::size_t>(y)];
            if (const Editor::Found found = editor.getPiece({x, y}, Editor::filling);
                found && found.anchor != Point{x, y})
                cell->type = UNKNOWN;
            if (cell->type == BEE || cell->type == BANANA_CLUSTER) cell->type = UNKNOWN;
            if (!cell->tail && (cell->type == HIVE || cell->type == BANANA_CREATOR)) cell->tail.emplace();
        }
    return level;
}

Editor empty(int width = 6, int height = 5) {
    Level level = Level::New({});
    level.slots = CellGrid(static_cast<std::size_t>(width),
        std::vector<std::optional<Cell>>(static_cast<std::size_t>(height), Cell()));
    Editor editor;
    editor.Init(level);
    return editor;
}

const EPieceType* typeAt(const Editor& editor, Point cell, int layer = Editor::filling) {
    const Editor::Found found = editor.getPiece(cell, layer);
    return found ? &found.piece->type : nullptr;
}

}  // namespace

TEST(EditorTest, EveryLevelComesBackAsItWas) {
    for (const std::filesystem::path& file : allLevels()) {
        SCOPED_TRACE(file.string());
        const Level level = readLevelPicture(readTextFile(file).value(), file.string());
        Editor editor;
        editor.Init(level);
        GoalsProperty goals;
        ChanceCollection chances;
        PowerUpsProp powerUps;
        for (const Goal& goal : *level.goals)
            EXPECT_TRUE(goalKindOf(goal.type)) << "nobody could see it or take it away";
        for (auto* panel : {&editor.Level}) {
            goals.FromLevel(*panel);
            chances.FromLevel(*panel);
            powerUps.FromLevel(*panel);
            goals.ToLevel(*panel);
            chances.ToLevel(*panel);
            powerUps.ToLevel(*panel);
        }
        const std::string json = editor.toJson();
        EXPECT_EQ(said(Level::FromJson(json)).ToJson(), said(level).ToJson());
        Editor again;
        again.Init(Level::FromJson(json));
        EXPECT_EQ(again.toJson(), json);
        EXPECT_THAT(complaints(json), IsEmpty());
    }
}

TEST(EditorTest, ASmallLevelHasRoomToGrow) {
    const Level small = Level::FromJson(empty(5, 4).toJson());
    Editor editor;
    editor.Init(small);
    editor.addPortalGate({0, 0}, {4, 2});
    editor.startConveyorBelt({0, 3});
    editor.continueConveyorBelt({0, 3}, {1, 3});
    const std::string before = editor.toJson();
    EXPECT_EQ(Level::FromJson(before).slots->size(), 5u) << "room that nobody uses isn't written";
    EXPECT_TRUE(editor.addSlot({5, 3}));
    EXPECT_TRUE(editor.addSlot({2, 8}));
    const Level grown = Level::FromJson(editor.toJson());
    EXPECT_EQ(grown.slots->size(), 6u);
    EXPECT_EQ(grown.slots->front().size(), 9u);
    Editor again;
    again.Init(grown);
    EXPECT_EQ(again.portals(), editor.portals());
    EXPECT_EQ(again.belts(), editor.belts());
    editor.eraseSlot({5, 3});
    editor.eraseSlot({2, 8});
    EXPECT_EQ(editor.toJson(), before);
}

TEST(EditorTest, ThereIsAToolForEverythingThatLevelsHold) {
    std::vector<EPieceType> laid;
    for (const tools::Family& family : tools::families())
        for (const std::string& tool : tools::kindsOf(family)) {
            const EPieceType type = tools::stringToEPieceType(tool).type;
            EXPECT_EQ(type == UNKNOWN, !family.tool.empty()) << tool;
            EXPECT_THAT(laid, testing::Not(testing::Contains(type))) << tool;
            if (type != UNKNOWN) laid.push_back(type);
            Editor editor = empty();
            EXPECT_TRUE(type == UNKNOWN || editor.placePiece({.type = type}, {2, 2})) << tool;
            EXPECT_THAT(complaints(editor.toJson()), IsEmpty()) << tool;
        }
    for (const std::filesystem::path& file : allLevels()) {
        Editor editor;
        editor.Init(readLevelPicture(readTextFile(file).value(), file.string()));
        editor.eachPiece([&](Point, const Editor::Piece& piece) {
            const bool joined = piece.type == HIVE || piece.type == BEE || piece.type == BANANA_CREATOR ||
                                piece.type == BANANA_CLUSTER;
            const bool fence = isWithin(
                piece.type, STATE_GROUP_BLOCKER_OFF_VERTICAL_START, STATE_GROUP_BLOCKER_ON_HORIZONTAL_END);
            EXPECT_TRUE(joined || fence || std::ranges::find(laid, piece.type) != laid.end())
                << enumName(piece.type) << " in " << file;
        });
    }
}

TEST(EditorTest, AThingReplacesOnlyWhatIsOnItsOwnLine) {
    Editor editor = empty();
    editor.placePiece({.type = BALL_RED}, {1, 1});
    editor.placePiece({.type = CAGE}, {1, 1});
    editor.placePiece({.type = STATIC_BLOCK_2}, {1, 1});
    EXPECT_EQ(*typeAt(editor, {1, 1}), STATIC_BLOCK_2);
    EXPECT_EQ(*typeAt(editor, {1, 1}, Editor::getLayerByType(CAGE)), CAGE);
    EXPECT_FALSE(editor.placePiece({.type = STATIC_BLOCK_2}, {1, 1})) << "nothing has changed";
    EXPECT_FALSE(editor.TryRemoveLayerFromSlot({1, 1}, ICE)) << "it isn't ice that lies there";
    EXPECT_TRUE(editor.TryRemoveLayerFromSlot({1, 1}, CAGE));
    EXPECT_EQ(*typeAt(editor, {1, 1}), STATIC_BLOCK_2);
}

TEST(EditorTest, LargeThingsKeepTheirCellsAlsoInAFile) {
    Editor editor = empty();
    EXPECT_FALSE(editor.placePiece({.type = MULTI_SLOT_DROPPER}, {5, 1})) << "it would reach over the rim";
    editor.eraseSlot({1, 2});
    EXPECT_FALSE(editor.placePiece({.type = MULTI_SLOT_STATIC_BLOCKER_9}, {0, 1}));
    // A dropper falls, so its anchor is its lower left cell.
    EXPECT_TRUE(editor.placePiece({.type = MULTI_SLOT_DROPPER}, {3, 1}));
    EXPECT_EQ(editor.getPiece({4, 1}, Editor::filling).anchor, (Point{3, 2}));
    const std::string json = editor.toJson();
    editor.Init(Level::FromJson(json));
    editor.placePiece({.type = BALL_RED}, {4, 1});
    EXPECT_EQ(typeAt(editor, {3, 2}), nullptr) << "a tile can't lie under it";
}

TEST(EditorTest, CrystalsOpenInTheOrderInWhichTheyWereLaid) {
    Editor editor = empty();
    editor.placePiece({.type = CRYSTAL_RED}, {0, 0});
    editor.placePiece({.type = CRYSTAL_RED, .index = 4}, {1, 0});
    editor.placePiece({.type = CRYSTAL_RED}, {2, 0});
    editor.placePiece({.type = CRYSTAL_BLUE}, {3, 0});
    std::vector<int> orders;
    editor.eachPiece([&](Point, const Editor::Piece& piece) { orders.push_back(piece.index); });
    EXPECT_THAT(orders, ElementsAre(1, 4, 5, 1));
}

TEST(EditorTest, FencesKnowWhetherTheyBeginOrEnd) {
    Editor editor = empty();
    for (int x = 1; x < 4; ++x) editor.placePiece({.type = STATE_GROUP_BLOCKER_OFF_VERTICAL_START}, {x, 1});
    EXPECT_EQ(*typeAt(editor, {1, 1}), STATE_GROUP_BLOCKER_OFF_HORIZONTAL_START);
    EXPECT_EQ(*typeAt(editor, {2, 1}), STATE_GROUP_BLOCKER_OFF_HORIZONTAL_MIDDLE);
    EXPECT_EQ(*typeAt(editor, {3, 1}), STATE_GROUP_BLOCKER_OFF_HORIZONTAL_END);
    editor.placePiece({.type = STATE_GROUP_BLOCKER_ON_VERTICAL_START}, {5, 2});
    EXPECT_EQ(*typeAt(editor, {5, 2}), STATE_GROUP_BLOCKER_ON_VERTICAL_START) << "alone it stays what it was";
}

TEST(EditorTest, PortalsBeltsAndChainsJoinWhatAGameCanPlay) {
    Editor editor = empty();
    EXPECT_FALSE(editor.addPortalGate({1, 4}, {1, 0})) << "a ring";
    EXPECT_TRUE(editor.addPortalGate({1, 1}, {4, 1}));
    EXPECT_TRUE(editor.addPortalGate({2, 1}, {4, 1})) << "one comes out of a cell";
    EXPECT_THAT(editor.portals(), ElementsAre(Editor::Portal{{2, 1}, {4, 1}}));

    editor.startConveyorBelt({0, 3});
    EXPECT_TRUE(editor.continueConveyorBelt({0, 3}, {1, 3}));
    EXPECT_TRUE(editor.continueConveyorBelt({1, 3}, {2, 3}));
    EXPECT_TRUE(editor.continueConveyorBelt({2, 3}, {1, 3})) << "back a step";
    EXPECT_EQ(editor.belts().size(), 2u);
    EXPECT_FALSE(editor.placePiece({.type = MULTI_SLOT_STATIC_BLOCKER_9}, {1, 2})) << "no belt carries it";

    editor.startHive(HIVE, {3, 3});
    EXPECT_TRUE(editor.continueHive(HIVE, {3, 3}, {3, 4}));
    EXPECT_FALSE(editor.continueHive(HIVE, {3, 4}, {5, 4})) << "too far";
    EXPECT_TRUE(editor.continueHive(HIVE, {3, 4}, {4, 4}));
    editor.placePiece({.type = BALL_RED}, {3, 4});  // cuts the chain
    EXPECT_EQ(editor.chains(HIVE), (std::vector<Editor::Chain>{{{3, 3}}}));
    EXPECT_EQ(typeAt(editor, {4, 4}), nullptr);
}

TEST(EditorTest, WhatCantBeJoinedSaysWhy) {
    Editor editor = empty();
    const std::string_view circle = Editor::inACircle;
    EXPECT_EQ(editor.whyNoPortal({1, 4}, {1, 0}), circle);
    EXPECT_EQ(editor.whyNoPortal({1, 4}, {1, 4}), "drag it to another cell");
    EXPECT_EQ(editor.whyNoPortal({1, 4}, {6, 0}), "no cell");
    EXPECT_EQ(editor.whyNoPortal({1, 0}, {1, 4}), "");

    for (const int row : {1, 3}) {
        editor.startConveyorBelt({0, row});
        editor.continueConveyorBelt({0, row}, {1, row});
        editor.continueConveyorBelt({1, row}, {2, row});
    }
    editor.placePiece({.type = MULTI_SLOT_STATIC_BLOCKER_9}, {3, 1});
    EXPECT_EQ(editor.whyNoBelt({2, 1}, {3, 1}), "no belt carries that");
    EXPECT_EQ(editor.whyNoBelt({2, 1}, {1, 3}), "a belt is in the way");
    EXPECT_EQ(editor.whyNoBelt({1, 1}, {1, 2}), "lead it on from a belt's end");
    EXPECT_EQ(editor.whyNoBelt({2, 1}, {1, 1}), "") << "back a step";
    EXPECT_EQ(editor.whyNotJoined({0, 1}, {0, 3}), "begin at a belt's end");
    EXPECT_EQ(editor.whyNotJoined({2, 1}, {2, 3}), "drag it to a belt's start");
    EXPECT_EQ(editor.whyNotJoined({2, 1}, {0, 3}), "");

    editor.startHive(HIVE, {4, 4});
    editor.continueHive(HIVE, {4, 4}, {3, 4});
    EXPECT_EQ(editor.whyNoHive(HIVE, {3, 4}, {4, 4}), "it runs there already");
    EXPECT_EQ(editor.whyNoHive(HIVE, {4, 4}, {5, 4}), "lead it on from its end");
    EXPECT_EQ(editor.whyNoHive(HIVE, Point::None, {2, 3}), "a belt is in the way");
}

TEST(EditorTest, ABlanketIsARectangleOfSomeSize) {
    Editor editor = empty(12, 9);
    const auto cells = [](int x, int y, int width, int height) {
        std::vector<Point> all;
        for (int i = 0; i < width * height; ++i) all.push_back({x + i % width, y + i / width});
        return all;
    };
    EXPECT_EQ(editor.whyNoBlanket(cells(0, 0, 2, 5)), "at least 3 by 3");
    std::vector<Point> corner = cells(0, 0, 3, 3);
    corner.pop_back();
    EXPECT_EQ(editor.whyNoBlanket(corner), "not a rectangle: go over each cell");
    EXPECT_TRUE(editor.addBlanket(cells(2, 4, 3, 3)));
    EXPECT_FALSE(editor.addBlanket(cells(4, 4, 3, 3))) << "one lies there";
    EXPECT_TRUE(editor.changeBlanket({3, 5}, BALL_GREEN, 12, 1));
    EXPECT_FALSE(editor.changeBlanket({3, 5}, BALL_GREEN, 5000, 1)) << "a level has no room for it";
    (void)editor.toJson();
    EXPECT_THAT(*editor.Level.blankets, ElementsAre(12792642u));
}

TEST(EditorTest, ReadsWhatCountsForAGoalOffTheBoard) {
    Editor editor = empty();
    editor.placePiece({.type = STATIC_BLOCK_2}, {0, 0});
    editor.placePiece({.type = STATIC_BLOCK_3}, {1, 0});
    editor.placePiece({.type = MULTI_SLOT_STATIC_BLOCKER_9}, {2, 2});
    const auto count = [&](EPieceType goal) {
        return GoalsProperty::CalculateBlockerGoalCount(editor, *goalKindOf(goal));
    };
    EXPECT_EQ(count(STATIC_BLOCK_1), 2);
    EXPECT_EQ(count(MULTI_SLOT_STATIC_OBJECTIVE), 9);
    EXPECT_EQ(count(ICE), 0);
}

namespace {

Editor threeBlankets() {
    Editor editor = empty(12, 9);
    for (const int left : {0, 3, 6}) {
        std::vector<Point> cells;
        for (int i = 0; i < 9; ++i) cells.push_back({left + i % 3, i / 3});
        editor.addBlanket(cells);
    }
    return editor;
}

}  // namespace

// Writing a level changes the order of its blankets. So the editor must find them by their place.
TEST(EditorTest, ABlanketIsChangedByItsPlace) {
    Editor editor = threeBlankets();
    for (const int count : {20, 25}) {
        EXPECT_TRUE(editor.changeBlanket({0, 0}, BALL_RED, count, 9));
        (void)editor.toJson();
    }
    for (const auto& [left, count] : {std::pair{0, 25}, {3, 10}, {6, 10}})
        EXPECT_EQ(editor.blanketAt({left, 0})->m_goalCount, count);
}

TEST(EditorTest, ABlanketGoesWhenItsOrderSays) {
    Editor editor = threeBlankets();
    const auto change = [&](int left, EPieceType goal, int order) {
        editor.changeBlanket({left, 0}, goal, 10, order);
        const auto orders = [](const Editor& of) {
            return fmt::format("{} {} {}", of.blanketAt({0, 0})->m_order, of.blanketAt({3, 0})->m_order,
                of.blanketAt({6, 0})->m_order);
        };
        Editor opened;
        opened.Init(Level::FromJson(editor.toJson()));
        EXPECT_EQ(orders(opened), orders(editor)) << "one sees the order that is saved";
        return orders(editor);
    };
    EXPECT_EQ(change(6, BALL_RED, 1), "2 3 1");
    EXPECT_EQ(change(6, BALL_RED, 2), "1 3 2");
    EXPECT_EQ(change(0, BALL_BLUE, 1), "1 2 1");
    EXPECT_EQ(change(0, BALL_RED, 2), "2 3 1");
}

// Somebody who uses all drawing tools at random.
class AnyHand {
public:
    AnyHand(Editor& editor, SeededRandom& random) : m_editor(editor), m_random(random) {
        for (const tools::Family& family : tools::families())
            for (std::string& tool : tools::kindsOf(family)) m_tools.push_back(std::move(tool));
    }
    std::string draw();  // says what it has done

private:
    int any(int below) { return m_random.next(below); }
    Point cell() { return {any(m_editor.width() + 1), any(m_editor.height() + 1)}; }
    Point near(Point of) { return {of.x + any(3) - 1, of.y + any(3) - 1}; }
    void remove(const std::string& tool, EPieceType type, Point at);
    void place(const std::string& tool, EPieceType type, Point at);

    Editor& m_editor;
    SeededRandom& m_random;
    std::vector<std::string> m_tools;
};

std::string AnyHand::draw() {
    const int among = any(2) ? 10 : static_cast<int>(m_tools.size());
    const std::string& tool = m_tools[static_cast<std::size_t>(any(among))];
    const Point at = cell();
    const EPieceType type = tools::stringToEPieceType(tool).type;
    const bool away = any(6) == 0;
    away ? remove(tool, type, at) : place(tool, type, at);
    return fmt::format("{} {}{}", tool, Vec2i{at.x, at.y}.ToString(), away ? " away" : "");
}

void AnyHand::remove(const std::string& tool, EPieceType type, Point at) {
    if (type != UNKNOWN)
        m_editor.TryRemoveLayerFromSlot(at, type);
    else if (tool == tools::slot)
        m_editor.eraseSlot(at);
    else if (tool == tools::portal)
        m_editor.removePortal(at);
    else if (tool == tools::conveyor)
        m_editor.removeConveyorBeltElement(at);
    else if (tool == tools::blanket)
        m_editor.TryDeleteBlanket(at);
    else if (tool == tools::clear)
        m_editor.ClearSlotContent(at);
    else
        m_editor.tryRemoveHive(at);
}

void AnyHand::place(const std::string& tool, EPieceType type, Point at) {
    const Point next = near(at), further = near(next);
    if (type != UNKNOWN) {
        m_editor.placePiece({.type = type, .pins = any(8)}, at);
    } else if (tool == tools::slot) {
        m_editor.addSlot(at);
    } else if (tool == tools::boosterBlock) {
        m_editor.addBoosterBlock(at);
    } else if (tool == tools::portal) {
        m_editor.addPortalGate(at, cell());
    } else if (tool == tools::conveyor || tool == tools::connect) {
        m_editor.startConveyorBelt(at);
        m_editor.continueConveyorBelt(at, next);
        m_editor.continueConveyorBelt(next, any(4) ? further : cell());
        m_editor.connectConveyor(cell(), cell());
    } else if (tool == tools::blanket) {
        std::vector<Point> cells;
        for (int i = 0; i < 9; ++i) cells.push_back({at.x + i % 3, at.y + i / 3});
        m_editor.addBlanket(cells);
    } else if (tool != tools::clear) {
        const EPieceType head = tool == tools::hive ? HIVE : BANANA_CREATOR;
        m_editor.startHive(head, at);
        m_editor.continueHive(head, at, next);
        m_editor.continueHive(head, next, further);
    }
}

TEST(EditorTest, NothingThatOneDrawsIsRefusedByTheGame) {
    for (int seed = 1; seed <= 12; ++seed) {
        SeededRandom random(seed);
        const int width = 4 + random.next(8), height = 4 + random.next(5);
        Editor editor = empty(width, height);
        AnyHand hand(editor, random);
        for (int step = 0; step < 250; ++step) {
            const std::string done = hand.draw(), json = editor.toJson();
            ASSERT_THAT(complaints(json), IsEmpty())
                << "seed " << seed << ", step " << step << ": " << done << "\n"
                << json;
            Editor again;
            again.Init(Level::FromJson(json));
            ASSERT_EQ(again.toJson(), json) << "seed " << seed << ", step " << step << ": " << done;
        }
    }
}

// However strange a drawn level is, taps don't break it.
TEST(EditorTest, WhateverOneDrawsCanBePlayed) {
    for (int seed = 1; seed <= 100; ++seed) {
        SeededRandom random(seed);
        const int width = 5 + random.next(5), height = 5 + random.next(5);
        Editor editor = empty(width, height);
        AnyHand hand(editor, random);
        for (int step = random.next(150); step >= 0; --step) hand.draw();
        editor.Level.turnsMax = 60;
        editor.Level.goals = {{COIN, 99}};
        std::vector<int> chances(static_cast<std::size_t>(EChanceType::CHANCE_MAX));
        for (int tile = 1; tile <= 6; ++tile) chances[static_cast<std::size_t>(tile)] = 10;
        for (int others = random.next(4); others > 0; --others)
            chances[static_cast<std::size_t>(1 + random.next(static_cast<int>(chances.size()) - 1))] = 4;
        editor.Level.initChance = editor.Level.emitChance = chances;
        editor.Level.powerUps = {{DIAMOND_5, 4, 30}, {LINE_1_ROCKET_EITHER, 5, 40}, {DIAMOND_9, 6, 50}};
        LevelRunner level(Level::FromJson(editor.toJson()), seed, 300);
        for (int taps = 0; taps < 60 && level.result() == LevelRunner::Result::playing; ++taps) {
            if (random.next(3)) level.settle(5);
            for (int frames = random.next(20); frames > 0; --frames) level.frame();
            level.tap(random.next(editor.width()), random.next(editor.height()));
        }
        level.settle(5);
    }
}
