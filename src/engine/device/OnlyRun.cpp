#include "device/OnlyRun.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>

namespace {
volatile std::sig_atomic_t called = 0;
}

OnlyRun::OnlyRun(const Path& folder) {
    std::signal(SIGUSR1, [](int) { called = 1; });
    m_file = open((folder / "running").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    struct flock lock {};
    lock.l_type = F_WRLCK;
    lock.l_whence = SEEK_SET;
    // A disk that knows no locks keeps nobody from playing.
    if (m_file < 0 || fcntl(m_file, F_SETLK, &lock) == 0 || (errno != EACCES && errno != EAGAIN)) return;
    m_isFirst = false;
    if (fcntl(m_file, F_GETLK, &lock) == 0 && lock.l_type != F_UNLCK && lock.l_pid > 0)
        kill(lock.l_pid, SIGUSR1);
}

OnlyRun::~OnlyRun() {
    if (m_file >= 0) close(m_file);
}

bool OnlyRun::wasCalled() {
    if (!called) return false;
    called = 0;
    return true;
}
