/*
 * Runs a table of command lines through `Usage::answer` and checks the result and the stream that
 * the text goes to. An empty answer lets the program begin, 0 means that help was asked for, and 2
 * that the words were refused.
 */
#include "base/Usage.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

TEST(Usage, WhatAProgramDoesNotKnowIsAnsweredBeforeItBegins) {
    constexpr Usage usage{.leastWords = 1, .ways = R"(
curve crab [--games 100|--tune]    how hard it is
curve --report-all FOLDER          all of them
)"};
    const struct {
        std::vector<const char*> words;
        std::optional<int> answer;
    } cases[] = {{{"crab"}, {}}, {{"crab", "--games", "100"}, {}}, {{"--tune", "crab"}, {}},
        {{"crab", "-14,0", "-.5", "-"}, {}}, {{"--help"}, 0}, {{"crab", "-h"}, 0}, {{}, 2}, {{"--report"}, 2},
        {{"--all", "crab"}, 2}, {{"crab", "--gmaes"}, 2}, {{"-x"}, 2}};
    for (const auto& [words, answer] : cases) {
        std::vector<const char*> given{"curve"};
        given.insert(given.end(), words.begin(), words.end());
        testing::internal::CaptureStdout();
        testing::internal::CaptureStderr();
        EXPECT_EQ(usage.answer(static_cast<int>(given.size()), given.data()), answer)
            << testing::PrintToString(words);
        const std::string asked = testing::internal::GetCapturedStdout();
        const std::string refused = testing::internal::GetCapturedStderr();
        // Help that was asked for goes to standard output and a refusal to standard error. Both
        // comparisons also fail if the text shows up in a case where it doesn't belong.
        EXPECT_EQ(asked.starts_with("curve crab ["), answer == 0);
        EXPECT_EQ(refused.find("curve --report-all FOLDER ") != refused.npos, answer == 2);
    }
}

}  // namespace
