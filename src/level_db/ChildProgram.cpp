#include "ChildProgram.h"

#include "data/Json.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

ChildProgram::ChildProgram(const std::vector<std::string>& command, const Path& output, const Path& input) {
    std::vector<char*> arguments;
    for (const std::string& word : command) arguments.push_back(const_cast<char*>(word.c_str()));
    arguments.push_back(nullptr);
    const std::string in = input.empty() ? "/dev/null" : input.string();
    const pid_t parent = ::getpid();
    m_child = ::fork();
    if (m_child < 0) throw DataError(fmt::format("{} can't be started", command[0]));
    if (m_child > 0) return;
    // This is the new process, until it becomes the other program. It may only call functions that need no
    // lock, since another thread may have held any lock at the fork.
    ::prctl(PR_SET_PDEATHSIG, SIGKILL);
    const int from = ::open(in.c_str(), O_RDONLY | O_CLOEXEC);
    const int to = ::open(output.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
    ::dup2(from, 0);
    ::dup2(to, 1);
    ::dup2(to, 2);
    if (::getppid() == parent) ::execvp(arguments[0], arguments.data());
    ::_exit(127);
}

ChildProgram::~ChildProgram() {
    if (m_child > 0) ::kill(m_child, SIGKILL);
    finish();
}

bool ChildProgram::running() {
    if (m_child > 0 && ::waitpid(m_child, &m_status, WNOHANG) != 0) m_child = -1;
    return m_child > 0;
}

bool ChildProgram::finish() {
    if (m_child > 0) ::waitpid(m_child, &m_status, 0);
    m_child = -1;
    return m_status == 0;
}
