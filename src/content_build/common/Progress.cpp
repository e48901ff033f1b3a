#include "common/Progress.h"

#include "time/Parallel.h"

#include <fmt/format.h>
#include <unistd.h>

#include <cstdio>
#include <mutex>

namespace {

void show(std::string_view line) {
    static const bool terminal = isatty(STDOUT_FILENO) != 0;
    if (!terminal) return;
    constexpr std::string_view emptied = "\x1b[K";
    fmt::print("{}{}\r", emptied, line);  // goes back to the left, because a warning may be printed next
    std::fflush(stdout);
}

}  // namespace

void sayProgress(std::string_view what) { show(fmt::format("  {}", what)); }

void eachWithProgress(
    std::string_view what, std::size_t count, const std::function<void(std::size_t)>& work) {
    std::mutex mutex;
    std::size_t done = 0;
    eachInParallel(count, [&](std::size_t i) {
        work(i);
        const std::lock_guard lock(mutex);
        show(fmt::format("  {}: {} of {}", what, ++done, count));
    });
}

void endProgress() { show(""); }
