#pragma once

#include "files/Files.h"

#include <sys/types.h>

// Runs another program beside this one. The other program is killed by the destructor, which waits for its
// end, and also when the thread that has started it ends. It is killed by force, since a database server that
// is just starting ignores a request to end.
class ChildProgram {
public:
    // The program reads from `input`, if any, and what it says goes into `output`.
    ChildProgram(const std::vector<std::string>& command, const Path& output, const Path& input = {});
    ~ChildProgram();
    ChildProgram(const ChildProgram&) = delete;
    ChildProgram& operator=(const ChildProgram&) = delete;

    [[nodiscard]] bool running();
    bool finish();  // waits for its end; true if the program succeeded

private:
    pid_t m_child = -1;
    int m_status = -1;
};
