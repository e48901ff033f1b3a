#include "level/Playable.h"

#include <gtest/gtest.h>

using enum EPieceType;

TEST(Playable, NobodyIsKeptFromAColourThatOthersCanCollect) {
    const auto trap = [](EPieceType goal, const std::function<void(Level&)>& change) {
        Level level = Level::New({});
        level.goals = {{goal, 20}};
        change(level);
        return trapIn(level);
    };
    constexpr std::size_t purple = static_cast<std::size_t>(EChanceType::CHANCE_BALL_PURPLE);
    const auto lacks = [](std::initializer_list<Chances LevelVariation::*> lists) {
        return [lists = std::vector(lists)](Level& level) {
            for (const auto list : lists) (*(level.*list))[purple] = 0;
        };
    };
    using L = LevelVariation;
    const std::string lost = "no purple tiles to collect in its second set";
    EXPECT_EQ(trap(BALL_PURPLE, lacks({&L::init2Chance, &L::emit2Chance})), lost);
    EXPECT_EQ(trap(BALL_PURPLE, lacks({&L::emit2Chance})), lost) << "those of the first fill aren't enough";
    EXPECT_EQ(trap(BALL_PURPLE, lacks({&L::emit3Chance})), "no purple tiles to collect in its hard set");
    EXPECT_EQ(trap(BALL_PURPLE, lacks({&L::init2Chance})), "") << "they come later";
    EXPECT_EQ(trap(BALL_RED, lacks({&L::emit2Chance})), "") << "nobody collects them";
    EXPECT_EQ(trap(BALL_RED,
                  [&](Level& level) {
                      lacks({&L::emit2Chance})(level);
                      level.blankets = {Level::PackBlanketToInt({0, 0, 3, 3, BALL_PURPLE, 5})};
                  }),
        lost);
    EXPECT_EQ(trap(BALL_PURPLE, lacks({&L::initChance, &L::emitChance, &L::init2Chance, &L::emit2Chance,
                                    &L::init3Chance, &L::emit3Chance})),
        "")
        << "something else brings them";
    EXPECT_EQ(
        trap(BALL_PURPLE, [](Level& level) { level.init2Chance = level.emit2Chance = std::nullopt; }), "")
        << "the first set holds for all";
}
