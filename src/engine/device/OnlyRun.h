#pragma once

#include "files/Files.h"

// Lets at most one run of the program work on a folder (a single instance): a second one would write over
// what the first has saved. The second run calls the first, which then shows itself.
class OnlyRun {
public:
    explicit OnlyRun(const Path& folder);
    ~OnlyRun();
    OnlyRun(const OnlyRun&) = delete;
    OnlyRun& operator=(const OnlyRun&) = delete;

    static constexpr const char* lockFile = "running";  // in the folder

    [[nodiscard]] bool isFirst() const { return m_other == Other::none; }
    [[nodiscard]] bool otherAnswers() const { return m_other == Other::answers; }  // for a second run
    [[nodiscard]] bool wasCalled();  // whether another run has called since the last question

private:
    enum class Other { none, silent, answers };
    [[nodiscard]] bool takesFolder() const;

    int m_file = -1;  // has a lock on the folder, which ends when the file is closed, also by a crash
    Other m_other = Other::none;
};
