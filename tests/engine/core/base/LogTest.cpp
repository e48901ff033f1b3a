/*
 * Sends three texts through `logInfo` to a sink and checks that control codes arrive as question
 * marks while line breaks, tabs and Cyrillic or Chinese letters stay.
 */
#include "base/Log.h"

#include <gtest/gtest.h>

TEST(Log, NobodyGetsControlCodes) {
    std::string heard;
    const int sink = addLogSink([&](LogLevel, const std::string& message) { heard = message; });
    for (const auto& [said, written] : {std::pair{"\x1b]0;title\x07\x7f\rgone", "?]0;title???gone"},
             {"\u009b2J", "??2J"}, {"Остров\n\t\xc2\xa0 島", "Остров\n\t\xc2\xa0 島"}}) {
        logInfo("{}", said);
        EXPECT_EQ(heard, written);
    }
    removeLogSink(sink);
}
