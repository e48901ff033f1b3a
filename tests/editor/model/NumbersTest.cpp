#include "model/Numbers.h"

#include <gtest/gtest.h>

TEST(ChanceCollection, TheOtherSetsGoAlongUntilTheyAreMadeDifferent) {
    enum : std::size_t { fill, refill, most, laterFill, laterRefill, laterMost, hardFill, hardRefill };
    constexpr std::size_t red = 0, blue = 1, green = 2;
    ChanceCollection chances;
    chances.FromLevel(Level::New({}));
    chances.type(refill, red, 0);
    EXPECT_EQ(chances.numbers[laterRefill][red], 0) << "whoever has lost gets no more colours";
    EXPECT_EQ(chances.numbers[hardRefill][red], 0);
    EXPECT_EQ(chances.numbers[laterFill][red], 1);
    chances.type(laterRefill, blue, 0);
    EXPECT_EQ(chances.numbers[refill][blue], 1);
    chances.type(refill, green, 5);
    EXPECT_EQ(chances.numbers[laterRefill][green], 1);
    EXPECT_EQ(chances.numbers[hardRefill][green], 5);
}
