#include "time/Parallel.h"

#include <atomic>
#include <exception>
#include <future>
#include <mutex>
#include <thread>
#include <vector>

void eachInParallel(std::size_t count, const std::function<void(std::size_t)>& work) {
    std::atomic<std::size_t> next = 0;
    std::exception_ptr fault;
    std::mutex mutex;
    const auto run = [&] {
        for (std::size_t i; (i = next++) < count;) try {
                work(i);
            } catch (...) {
                const std::lock_guard lock(mutex);
                if (!fault) fault = std::current_exception();
            }
    };
    std::vector<std::future<void>> others;  // each is waited for when it goes
    for (unsigned i = 1; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        others.emplace_back(std::async(std::launch::async, run));
    run();
    others.clear();
    if (fault) std::rethrow_exception(fault);
}
