/*
 * Pins the first numbers of two seeds, so that a changed generator shows. 42 and -42 begin alike,
 * and the lowest seed, which has no positive counterpart, must still stay within 3 to 8.
 */
#include "base/Random.h"

#include <gmock/gmock.h>

TEST(SeededRandom, GivesTheStoredSequences) {
    SeededRandom one(1), answer(42), minus(-42);
    for (const int expected : {534011718, 237820880, 1002897798}) EXPECT_EQ(one.next(), expected);
    for (const int expected : {1434747710, 302596119, 269548474}) EXPECT_EQ(answer.next(), expected);
    EXPECT_EQ(minus.next(), 1434747710);
    SeededRandom extreme(std::numeric_limits<std::int32_t>::min());
    for (int i = 0; i < 1000; ++i)
        EXPECT_THAT(extreme.next(3, 9), testing::AllOf(testing::Ge(3), testing::Lt(9)));
}
