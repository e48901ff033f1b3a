/*
 * Runs the tests and fails one that logs an error it hasn't announced, or announces words that
 * never come. A log sink judges each message as it arrives, so a test has to call expectLog before
 * the code that logs.
 */
#include "support/ExpectLog.h"

#include "base/Log.h"
#include "base/Random.h"

#include <gtest/gtest.h>

#include <mutex>
#include <vector>

namespace {

struct Expected {
    std::string words;
    bool came = false;
};
std::vector<Expected> expected;
std::vector<std::string> surprises;
std::mutex mutex;

void watch(LogLevel level, const std::string& message) {
    const std::lock_guard lock(mutex);
    bool known = false;
    // There is no break, as one message can fulfil several expectations. It does so at any level,
    // while only errors count as surprises.
    for (Expected& one : expected)
        if (message.find(one.words) != message.npos) known = one.came = true;
    if (level == LogLevel::error && !known) surprises.push_back(message);
}

class LogChecks : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        LooseRandom::repeat();  // chance is the same behind any other tests
        expected.clear();
        surprises.clear();
    }
    // Googletest calls listeners in reverse order at the end of a test, so these failures come
    // before its own printer tells the result.
    void OnTestEnd(const testing::TestInfo&) override {
        for (const std::string& message : surprises) ADD_FAILURE() << "logged an error: " << message;
        for (const Expected& one : expected)
            if (!one.came) ADD_FAILURE() << "never logged: " << one.words;
    }
};

}  // namespace

void expectLog(std::string words) {
    const std::lock_guard lock(mutex);
    expected.push_back({std::move(words)});
}

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    addLogSink(watch);
    setConsoleLogLevel(LogLevel::error);
    testing::UnitTest::GetInstance()->listeners().Append(new LogChecks);
    return RUN_ALL_TESTS();
}
