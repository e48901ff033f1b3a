#pragma once

#include "files/Files.h"

// At most one run of the program works on a folder: a second one would write over what the first has saved. Whoever comes
// second calls the first, which then shows itself.
class OnlyRun {
public:
    explicit OnlyRun(const Path& folder);
    ~OnlyRun();
    OnlyRun(const OnlyRun&) = delete;
    OnlyRun& operator=(const OnlyRun&) = delete;

    [[nodiscard]] bool isFirst() const { return m_isFirst; }
    [[nodiscard]] bool wasCalled();  // since one asked last

private:
    [[nodiscard]] bool takesFolder() const;

    int m_file = -1;  // closing it, also by a crash, gives the folder free
    bool m_isFirst = true;
};
