#include "catalogue/Coordinates.h"
#include "catalogue/PieceTypes.h"

#include <gtest/gtest.h>

TEST(Catalogue, LogsNameAValueByItsMemberNotByTheBoundOfARange) {
    EXPECT_EQ(enumName(EPieceType(1)), "BALL_RED");
    EXPECT_EQ(enumName(EPieceType(200)), "DIAMOND_5");
    EXPECT_EQ(enumName(EPieceType(600)), "SUPER_COLOR_ROCKET_0_1");
    EXPECT_EQ(enumFromName<EPieceType>("MAX_BLOCK"), EPieceType::DIAMOND_5);
}

TEST(Catalogue, ChancesStandForPiecesAndBack) {
    for (int chance = 1; chance < int(EChanceType::CHANCE_MAX); ++chance)
        EXPECT_EQ(PieceTypeToChanceType(ChanceTypeToPieceType(EChanceType(chance))), EChanceType(chance));
    EXPECT_EQ(ChanceTypeToPieceType(EChanceType::CHANCE_MAX), EPieceType::UNKNOWN);
    EXPECT_EQ(ChanceTypeToPieceType(EChanceType(-1)), EPieceType::UNKNOWN);
    EXPECT_EQ(PieceTypeToChanceType(EPieceType::BALL_EMPTY), EChanceType::CHANCE_UNKNOWN);
    EXPECT_EQ(PieceTypeToChanceType(EPieceType(100'000)), EChanceType::CHANCE_UNKNOWN);
}

TEST(Catalogue, UpIsTowardsTheTopRow) {
    Vec2 cell{3, 3};
    EXPECT_EQ(cell.vmove(EDirection::UP, 2), (Vec2{3, 1}));
    EXPECT_EQ(cell.vmove(EDirection::UNDEFINED, 2), (Vec2{3, 1}));
}
