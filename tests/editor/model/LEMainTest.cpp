#include "model/LEMain.h"

#include "model/PointerTools.h"
#include "support/ExpectLog.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>

using enum EPieceType;
using Hand = PointerTools::Hand;

namespace {

class LEMainTest : public testing::Test {
protected:
    LEMainTest() {
        for (const char* name : {"pier", "market"}) store.add(0), names.emplace_back(name);
        main.LoadLevelFromFile(level(0));
    }
    LEMain::Chosen level(std::size_t place) const {
        const LevelStore::LevelInfo info = store.groups(0)[0].levels.at(place);
        return {info.versions.front(), 0, names[place]};
    }
    void stroke(const std::string& tool, Vec2 from, Vec2 to, Hand hand = Hand::lays) {
        pointer.setSelectedTool(tool);
        pointer.press(from, hand);
        pointer.release(to);
    }
    std::string row(int y) {
        std::string seen;
        for (int x = 0; x < main.GetEditor().width(); ++x) {
            const auto found = main.GetEditor().getPiece({x, y}, Quorb::Editor::filling);
            seen += found ? enumName(found.piece->type).back() : '.';
        }
        return seen;
    }

    TemporaryFolder folder;
    FolderStore store{folder.path()};
    std::vector<std::string> names;
    LEMain main{store, {}};
    PointerTools pointer{main};
};

}  // namespace

TEST_F(LEMainTest, AQuickStrokeLeavesNoGap) {
    stroke("STATIC_BLOCK_2", {0, 3}, {11, 3});  // all between two looks at the pointer
    EXPECT_EQ(row(3), "222222222222");
    EXPECT_EQ(main.undoSteps(), 12);
    stroke("STATIC_BLOCK_2", {4, 0}, {4, 8}, Hand::takesAway);
    EXPECT_EQ(row(3), "2222.2222222");
    stroke("hive", {0, 0}, {2.4f, 1.4f});
    EXPECT_EQ(main.GetEditor().chains(HIVE)[0].size(), 4u) << "never across a corner";
    stroke("Portal", {1, 1}, {7, 5});
    EXPECT_THAT(main.GetEditor().portals(), testing::ElementsAre(Quorb::Editor::Portal{{1, 1}, {7, 5}}));
}

TEST_F(LEMainTest, AStepIsRecordedOnlyWhenSomethingHasChanged) {
    main.goals.moves = 18;
    main.saveNeeded();
    main.saveNeeded();
    stroke("BALL_RED", {2, 2}, {2, 2});
    stroke("BALL_RED", {2, 2}, {2, 2});
    EXPECT_EQ(main.undoSteps(), 2);
    main.TryUndo();
    main.TryUndo();
    EXPECT_EQ(main.goals.moves, 1);
    EXPECT_EQ(main.unsavedSteps(), 0);
    main.TryRedo();
    EXPECT_EQ(std::pair(main.undoSteps(), main.redoSteps()), std::pair(1, 1));
    EXPECT_TRUE(main.saveLevel());
    main.TryUndo();
    stroke("BALL_BLUE", {0, 0}, {0, 0});  // what was saved is cut off
    main.TryUndo();
    EXPECT_GT(main.unsavedSteps(), 0);
}

TEST_F(LEMainTest, NothingUnsavedIsDroppedWithoutAQuestion) {
    main.goals.moves = 18;
    main.saveNeeded();
    main.LoadLevelFromFile(level(1));
    EXPECT_TRUE(main.asks());
    EXPECT_EQ(main.title(), "pier");
    main.saveDialogCancel();
    EXPECT_EQ(main.goals.moves, 18);
    main.LoadLevelFromFile(level(1));
    main.saveDialogYes();
    EXPECT_EQ(main.title(), "market");
    main.LoadLevelFromFile(level(0));
    EXPECT_FALSE(main.asks());
    EXPECT_EQ(main.goals.moves, 18);
    main.goals.moves = 20;
    main.saveNeeded();
    main.LoadLevelFromFile(level(1));
    main.saveDialogNo();
    main.LoadLevelFromFile(level(0));
    EXPECT_EQ(main.goals.moves, 18);
}

TEST_F(LEMainTest, WhatCannotBeReadOrWrittenKeepsTheLevelThatIsThere) {
    main.goals.moves = 18;
    main.saveNeeded();
    const LEMain::Chosen other = level(1);
    replaceFile(folder.path() / (other.version.file + ".json"), "{ no level");
    expectLog(other.version.file);
    main.LoadLevelFromFile(other);
    main.saveDialogNo();
    EXPECT_EQ(main.title(), "pier");
    EXPECT_EQ(main.trouble(), "market can't be read");
    EXPECT_EQ(main.unsavedSteps(), 1);

    replaceFile(folder.path() / (level(0).version.file + ".json"), "{ damaged");
    EXPECT_FALSE(main.saveLevel()) << "its variations may still be saved by hand";
    EXPECT_NE(main.trouble(), "");
    EXPECT_EQ(main.unsavedSteps(), 1);
}

TEST_F(LEMainTest, WhilePlayingOnlyCopyWorks) {
    stroke("BALL_RED", {2, 2}, {2, 2});
    main.playQuorb();
    main.TryUndo();
    main.TryClean();
    stroke("BALL_BLUE", {3, 2}, {3, 2});
    main.TryCopy();
    main.playQuorb();
    EXPECT_EQ(row(2), "..D.........");
    main.TryClean();
    main.TryPaste();
    EXPECT_EQ(row(2), "..D.........");
}
