#pragma once

#include "base/Ref.h"
#include "time/Clock.h"

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <vector>

// What a routine waits for. Make it with one of the functions below. Write co_await as a statement of its
// own, or to initialise a variable: some compilers lose the Wait inside a condition.
class Wait {
public:
    enum class For { time, frame, endOfFrame, condition };
    Wait(For what, Seconds length) : m_what(what), m_length(length) {}
    explicit Wait(std::function<bool()> done)
        : m_what(For::condition), m_done(std::make_shared<std::function<bool()>>(std::move(done))) {}

    [[nodiscard]] For what() const { return m_what; }
    [[nodiscard]] Seconds length() const { return m_length; }
    [[nodiscard]] bool done() const { return (*m_done)(); }

private:
    For m_what;
    Seconds m_length = 0;
    std::shared_ptr<std::function<bool()>> m_done;
};

inline Wait seconds(Seconds length) { return {Wait::For::time, length}; }  // of game time
inline Wait nextFrame() { return {Wait::For::frame, 0}; }
inline Wait endOfFrame() { return {Wait::For::endOfFrame, 0}; }
// `done` is asked once a frame
inline Wait until(std::function<bool()> done) { return Wait(std::move(done)); }

// A coroutine for things that take time. It is written from top to bottom, and goes on from frame to frame.
// It takes its arguments by value and remembers objects by Ref, since they may be destroyed while it waits.
class Routine {
public:
    struct promise_type {
        Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { fault = std::current_exception(); }

        struct Pause {
            bool await_ready() const noexcept { return false; }
            void await_suspend(std::coroutine_handle<>) const noexcept {}
            void await_resume() const noexcept {}
        };
        Pause await_transform(Wait wait) {
            waiting = std::move(wait);
            return {};
        }
        Wait waiting = nextFrame();
        std::exception_ptr fault;
    };
    using Handle = std::coroutine_handle<promise_type>;

    explicit Routine(Handle handle) : m_handle(handle) {}
    Routine(Routine&& other) noexcept : m_handle(std::exchange(other.m_handle, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(m_handle, other.m_handle);
        return *this;
    }
    ~Routine() {
        if (m_handle) m_handle.destroy();
    }

private:
    friend class Routines;
    Handle m_handle;
};

enum class RoutineId : std::int64_t { none = 0 };

// Runs routines. An exception in a routine is logged and ends that routine alone. A routine whose owner is
// gone ends silently.
class Routines {
public:
    explicit Routines(const Clock& clock) : m_clock(clock) {}

    // Runs at once up to the first wait.
    RoutineId start(Routine routine, const Tracked* owner = nullptr);
    void stop(RoutineId id);  // also from inside the routine itself: it then ends at its next wait
    [[nodiscard]] bool running(RoutineId id) const;

    void update();      // once a frame, after the clock has moved
    void endOfFrame();  // once a frame, after all else

private:
    struct Running {
        RoutineId id;
        Routine routine;
        LifeToken owner;
        Seconds due = 0;
        std::int64_t pausedIn = 0;  // number of the frame in which it began to wait
        bool ended = false;
        bool stepping = false;
    };
    using List = std::vector<std::shared_ptr<Running>>;
    void step(Running& running);
    void resume(bool atEndOfFrame);
    [[nodiscard]] bool ready(const Running& running) const;

    const Clock& m_clock;
    List m_running;
    std::int64_t m_lastId = 0;
};
