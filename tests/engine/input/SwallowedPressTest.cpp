#include "input/SwallowedPress.h"

#include <gtest/gtest.h>

TEST(SwallowedPress, BeginsWhenTheButtonGoesDownAgain) {
    SwallowedPress press;
    EXPECT_FALSE(press.begins(true, true)) << "held since before the window was hidden";
    EXPECT_FALSE(press.wasShort()) << "let go only now";
    EXPECT_FALSE(press.begins(true, false));
    EXPECT_TRUE(press.begins(true, true));
    EXPECT_FALSE(press.begins(false, true)) << "it is known by now";
    EXPECT_FALSE(press.wasShort());
}

TEST(SwallowedPress, MayBeShorterThanAFrame) {
    SwallowedPress press;
    EXPECT_FALSE(press.begins(true, false));
    EXPECT_TRUE(press.wasShort());
    EXPECT_FALSE(press.wasShort());
    EXPECT_FALSE(press.begins(false, false));
    EXPECT_FALSE(press.wasShort()) << "all is as usual again";
}
