#pragma once

#include "time/Clock.h"
#include "time/Routine.h"

#include <chrono>
#include <condition_variable>
#include <deque>
#include <functional>
#include <future>
#include <memory>
#include <mutex>
#include <thread>

// A thread for work that would hold up a frame. It does one piece after the other. The work mustn't use
// anything that others change meanwhile. A routine waits for the result:
//
//     const auto text = worker.start([state] { return write(*state); });
//     co_await worker.finished(text);
//     use(text.get());  // throws what the work threw
class Worker {
public:
    explicit Worker(const Clock& clock) : m_clock(clock) {}
    ~Worker();  // ends what it has begun and drops the rest
    Worker(const Worker&) = delete;
    Worker& operator=(const Worker&) = delete;

    template <class Work>
    auto start(Work work) {
        return start(std::move(work), nullptr);
    }
    // Does the work once no other work waits. `of` names it, so that `hurry` can let it begin sooner.
    template <class Work>
    auto startLater(const void* of, Work work) {
        return start(std::move(work), of);
    }
    void hurry(const void* of);
    void forget(const void* of);  // drops the work if it hasn't begun yet

    template <class Result>
    [[nodiscard]] Wait finished(std::shared_future<Result> result) const {
        return until([this, result = std::move(result)] { return hasFinished(result); });
    }
    // Whether the work is done. On a clock that is turned by hand this waits for the result for up to two
    // seconds, so that what happens in a frame doesn't depend on how fast the machine is.
    template <class Result>
    [[nodiscard]] bool hasFinished(const std::shared_future<Result>& result) const {
        const auto patience = std::chrono::seconds(m_clock.byHand() && !m_neverHoldsUp ? 2 : 0);
        return result.wait_for(patience) == std::future_status::ready;
    }
    void neverHoldUp() { m_neverHoldsUp = true; }  // for measures: `hasFinished` then never waits

private:
    struct Task {
        std::function<void()> work;
        const void* of;
    };
    template <class Work>
    auto start(Work work, const void* of) {
        using Result = std::invoke_result_t<Work>;
        const auto task = std::make_shared<std::packaged_task<Result()>>(std::move(work));
        const std::shared_future<Result> result = task->get_future().share();
        add({[task] { (*task)(); }, of});
        return result;
    }
    void add(Task task);
    void run();

    const Clock& m_clock;
    std::mutex m_mutex;
    std::condition_variable m_news;
    std::deque<Task> m_waiting, m_later;
    bool m_closing = false, m_neverHoldsUp = false;
    std::thread m_thread;  // started with the first work
};
