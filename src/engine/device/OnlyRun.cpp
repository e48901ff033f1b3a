#include "device/OnlyRun.h"

#include "base/Log.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <chrono>
#include <csignal>
#include <thread>

namespace {
std::atomic<bool> called = false;  // any thread may get the signal

constexpr std::chrono::seconds longestAnswer{5};

struct flock wholeFile() {
    struct flock lock {};
    lock.l_type = F_WRLCK;
    lock.l_whence = SEEK_SET;
    return lock;
}
}  // namespace

OnlyRun::OnlyRun(const Path& folder) {
    std::signal(SIGUSR1, [](int) { called = true; });
    m_file = open((folder / lockFile).c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (takesFolder()) return;
    // Another run has the folder. This one calls it, and the other run answers by emptying the file. If the
    // other run is just ending, it doesn't answer, but the folder is free a moment later.
    m_other = Other::silent;
    if (pwrite(m_file, "?", 1, 0) != 1) logWarning("The game that is open can't be asked.");
    struct flock holder = wholeFile();
    if (fcntl(m_file, F_GETLK, &holder) == 0 && holder.l_type != F_UNLCK && holder.l_pid > 0)
        kill(holder.l_pid, SIGUSR1);
    struct stat file {};
    for (const auto end = std::chrono::steady_clock::now() + longestAnswer;
         m_other == Other::silent && std::chrono::steady_clock::now() < end;) {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        if (fstat(m_file, &file) == 0 && file.st_size == 0)
            m_other = Other::answers;
        else if (takesFolder())
            m_other = Other::none;
    }
}

// Tries to lock the folder for this run. Also true on disks that know no locks, so that one can play there.
bool OnlyRun::takesFolder() const {
    struct flock lock = wholeFile();
    return m_file < 0 || fcntl(m_file, F_SETLK, &lock) == 0 || (errno != EACCES && errno != EAGAIN);
}

OnlyRun::~OnlyRun() {
    if (m_file >= 0) close(m_file);
}

bool OnlyRun::wasCalled() {
    if (!called.exchange(false)) return false;
    if (ftruncate(m_file, 0) != 0) logWarning("Whoever called waits for nothing.");
    return true;
}
