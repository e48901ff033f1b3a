#pragma once

#include "LevelsDb.h"
#include "support/ExpectLog.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

// One server for all tests of the program. Each test has a database of its own.
class DatabaseTest : public testing::Test {
protected:
    DatabaseTest();
    static const DatabaseServer& server();

    // Everything that designers can change, as text, to compare what two of them have, or what a cut
    // connection has left.
    [[nodiscard]] std::string content() const;

    const std::string name;
    LevelsDb ana{server()}, ben{server()};  // two designers at work on it
};

// A group of `count` blank levels, as the editor adds them.
NewLevels newGroup(const LevelsDb& levels, int type = 0, int count = 2);
