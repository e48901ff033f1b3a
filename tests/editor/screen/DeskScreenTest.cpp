#include "screen/DeskScreen.h"

#include "Driver.h"
#include "level/LevelManager.h"
#include "packs/Zip.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>

using enum EPieceType;

namespace {

// The editor as it is started, on levels of its own, pressed as by a hand.
class DeskScreenTest : public testing::Test {
protected:
    DeskScreenTest() {
        std::filesystem::create_directories(folder / "levels");
        EXPECT_TRUE(Zip(program / "content/levels.zip").unpack(folder / "levels"));
        desk.begin(engine, store);
        person.wait(0.2);
    }
    static Engine::Options options(const Path& writable) {
        setResourceFolder(program / "resources");
        return {.settings = {.screen = {.width = 1920, .height = 1080}},
            .writable = writable,
            .shipped = program / "content",
            .title = "Editor",
            .offScreen = true};
    }
    void stroke(Point from, Point to) {  // all of it between two looks at the pointer
        engine.input.press(desk.board().screenPlaceOf(from));
        person.wait(Driver::frame);
        engine.input.move(desk.board().screenPlaceOf(to));
        engine.input.release();
        person.wait(0.05);
    }
    void number(std::string_view field, std::string digits) {
        person.press(field);
        person.type(std::move(digits));
        person.pressKey(Key::enter);
    }
    void strike(char key, Modifiers modifiers) {
        engine.input.pressKey(Key(key), modifiers);
        person.wait(0.05);
        engine.input.releaseKey(Key(key));
    }
    [[nodiscard]] Level stored(const std::string& file) {
        return Level::FromJson(store.open(file, 0).text.value());
    }

    static const inline Path program = PROGRAM_FOLDER;
    TemporaryFolder folder;
    FolderStore store{folder / "levels"};
    Engine engine{options(folder.path())};
    Driver person{engine};
    DeskScreen& desk = engine.scene.create("Editor").add<DeskScreen>();
};

}  // namespace

TEST_F(DeskScreenTest, SomebodyDrawsALevelPlaysItAndSavesIt) {
    person.press("New");
    person.press("Crate");
    stroke({2, 6}, {9, 6});
    person.press("Jar");
    stroke({4, 0}, {4, 0});
    number("Moves", "18");
    number("Goal STATIC_BLOCK_1", "8");
    EXPECT_EQ(desk.main().unsavedSteps(), 11);

    const Seconds before = engine.clock.real();
    person.press("ButtonPlayQuorb");
    LevelManager& level = *LevelManager::of(engine.scene);
    person.waitFor(
        "the first tap", [&] { return engine.presses.on() && level.boardView()->pacer().takesTouches(); });
    EXPECT_LT(engine.clock.real() - before, 1.0);
    EXPECT_EQ(level.board()->grid().at(5, 6)->m_filledWith->m_type, STATIC_BLOCK_1);
    person.press("ButtonPlayQuorb");
    EXPECT_EQ(level.board(), nullptr);
    EXPECT_EQ(desk.main().undoSteps(), 11);

    strike('z', {.control = true});
    strike('s', {.control = true});
    const Level saved = stored(desk.main().GetCurrentLevelString());
    EXPECT_EQ(saved.turnsMax, 18);
    EXPECT_TRUE(saved.goals->empty()) << "the goal was undone";
}

TEST_F(DeskScreenTest, KeysBelongToTheFieldWhileSomebodyWrites) {
    person.press("Crate");
    stroke({5, 3}, {5, 3});
    person.press("Moves");
    strike('z', {.control = true});
    person.pressKey(Key('q'));
    EXPECT_EQ(desk.main().undoSteps(), 1);
    EXPECT_EQ(desk.tools().GetSelectedTool(), "STATIC_BLOCK_1");
    person.pressKey(Key::escape);
    person.pressKey(Key('2'));
    EXPECT_EQ(desk.tools().GetSelectedTool(), "STATIC_BLOCK_2");
}

TEST_F(DeskScreenTest, WhatLiesOverTheBoardTakesItsPresses) {
    const std::string first = desk.main().GetCurrentLevelString();
    number("Moves", "33");
    person.press("2 (tide)");
    EXPECT_TRUE(desk.main().asks());
    person.pressAt(desk.board().screenPlaceOf({5, 3}));
    EXPECT_EQ(desk.main().unsavedSteps(), 1);
    EXPECT_FALSE(desk.tools().isPressed());
    person.press("Yes");
    EXPECT_EQ(desk.main().title(), "2 (tide)");
    EXPECT_EQ(stored(first).turnsMax, 33);

    EXPECT_TRUE(engine.mayClose());
    number("Moves", "34");
    EXPECT_FALSE(engine.mayClose());
    person.press("No");
    EXPECT_TRUE(engine.closed());
}
