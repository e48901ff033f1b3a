#pragma once

#include "files/Files.h"

#include <sys/types.h>

// Another program that runs beside this one. It is ended, and waited for, when this object goes. It
// also ends when the thread that has started it does, whatever the reason. It is killed, not asked:
// a database server that is just starting hears nothing.
class ChildProgram {
public:
    // The program reads from `input`, if any, and what it says goes into `output`.
    ChildProgram(const std::vector<std::string>& command, const Path& output, const Path& input = {});
    ~ChildProgram();
    ChildProgram(const ChildProgram&) = delete;
    ChildProgram& operator=(const ChildProgram&) = delete;

    [[nodiscard]] bool running();
    bool finish();  // waits for its end; whether all went well

private:
    pid_t m_child = -1;
    int m_status = -1;
};
