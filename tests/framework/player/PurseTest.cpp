#include "TemporaryFolder.h"
#include "engine/scene/Stage.h"
#include "framework/RecordedReports.h"
#include "player/Reasons.h"
#include "player/ids/LevelIds.h"

#include "player/LivesGenerator.h"
#include "player/Purse.h"

#include <gmock/gmock.h>

namespace {

using enum WhiteboardPredefinedId;
using testing::ElementsAre;

class PurseTest : public testing::Test, protected Stage {
protected:
    PurseTest() { timer.Init(folder.path(), reports); }
    void save() {  // saves as the game does
        if (!purse.postponeSave()) saved.push_back(board.ToDictionary());
    }
    [[nodiscard]] int savedValue(WhiteboardPredefinedId id) const { return saved.back().at(keyOf(id)); }

    TemporaryFolder folder;
    RecordedReports reports;
    MonotonicTimer& timer = scene.create("Loader").add<MonotonicTimer>();
    Whiteboard board{folder.path(), reports};
    Purse purse{board, [this] { save(); }};
    std::vector<std::map<std::string, int>> saved;
};

// Lives are saved as soon as they change. That must not happen while only a part of a chest has been given.
TEST_F(PurseTest, AChestIsSavedOnceAndWhole) {
    const LivesGenerator lives(
        board, timer, [this] { save(); }, 7, true);
    board.GetData(LIVES)->SetValue(2);
    saved.clear();
    purse.move({{LIVES, 3}, {INFINITIVE_LIVES, 30}, {COINS, 100}, {PICKAXE_COUNT, 1}}, {Reasons::dailyGift});
    ASSERT_EQ(saved.size(), 1u);
    EXPECT_EQ(savedValue(LIVES), 5);
    EXPECT_EQ(savedValue(INFINITIVE_LIVES_TIMEOUT), timer.getTotalSecondsNow() + 1800);
    EXPECT_EQ(savedValue(COINS), 100);
    EXPECT_EQ(savedValue(PICKAXE_COUNT), 1);
}

TEST_F(PurseTest, WhatListenersAddAndWhatFollowsLiesInTheSameSave) {
    purse.OnMove.connect([&](const Purse::Amounts& amounts, const MoveReason& reason) {
        if (reason.why.action != ActionId::Reward) return;
        EXPECT_EQ(board.valueOf(COINS), amounts.at(COINS)) << "told when it has changed";
        purse.move({{STARS, 1}}, {Reasons::questStep});
        save();
    });
    {
        const OneSave win(purse);
        purse.move({{COINS, 50}}, {.why = Reasons::levelWon, .product = "1", .amount = 50});
        board.GetData(CURRENT_LEVEL)->SetValue(2);
        EXPECT_TRUE(saved.empty());
    }
    ASSERT_EQ(saved.size(), 1u);
    EXPECT_THAT(saved[0], ElementsAre(testing::Pair("COINS", 50), testing::Pair("CURRENT_LEVEL", 2),
                              testing::Pair("STARS", 1)));
    { const OneSave nothingHappens(purse); }
    EXPECT_EQ(saved.size(), 1u);
}

TEST_F(PurseTest, GivesAllOrNothing) {
    board.GetData(COINS)->SetValue(100);
    EXPECT_FALSE(purse.move({{PICKAXE_COUNT, 3}, {COINS, -101}}, {Reasons::item}));
    EXPECT_EQ(board.valueOf(PICKAXE_COUNT), 0);
    EXPECT_TRUE(saved.empty());
    EXPECT_TRUE(purse.move({{PICKAXE_COUNT, 3}, {COINS, -100}}, {Reasons::item}));
    EXPECT_EQ(board.valueOf(COINS), 0);
}

}  // namespace
