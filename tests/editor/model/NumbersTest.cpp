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

// A level has three sets of chances. In this test each set has numbers of its own, as in nearly all levels
// that designers copy.
TEST(ChanceCollection, AColourThatComesOrGoesDoesSoInAllSets) {
    enum : std::size_t { fill, refill, most, laterFill, laterRefill, laterMost, hardFill, hardRefill };
    constexpr std::size_t red = 0, blue = 1, green = 2, purple = 4;
    ChanceCollection chances;
    chances.numbers[refill] = {1, 1, 1};
    chances.numbers[laterRefill] = {3, 2, 1};
    chances.numbers[hardRefill] = {4, 4, 4, 0, 1};  // four times those of the first set, and one more colour
    chances.type(refill, red, 0);
    chances.type(refill, purple, 2);
    EXPECT_EQ(chances.numbers[laterRefill], (ChanceCollection::Weights{0, 2, 1, 0, 3}));
    EXPECT_EQ(chances.numbers[hardRefill], (ChanceCollection::Weights{0, 4, 4, 0, 8}))
        << "as often as in the first";
    chances.type(refill, green, 3);
    EXPECT_EQ(chances.numbers[laterRefill][green], 1) << "it only comes more often";

    chances.numbers[laterMost][blue] = 7;
    chances.type(most, red, 5);
    EXPECT_EQ(chances.numbers[laterMost][red], 0) << "a limit brings nothing";
}
