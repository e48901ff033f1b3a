#include "time/Routine.h"

#include "base/Faults.h"

#include <algorithm>

RoutineId Routines::start(Routine routine, const Tracked* owner) {
    const auto running = std::make_shared<Running>(
        Running{.id = RoutineId{++m_lastId}, .routine = std::move(routine), .owner = {}});
    if (owner) running->owner = owner->lifeToken();
    m_running.push_back(running);
    step(*running);
    return running->id;
}

void Routines::stop(RoutineId id) {
    for (const std::shared_ptr<Running>& running : m_running)
        if (running->id == id) running->ended = true;
}

bool Routines::running(RoutineId id) const {
    return std::ranges::any_of(m_running, [id](const std::shared_ptr<Running>& running) {
        return running->id == id && !running->ended && !running->owner.gone();
    });
}

void Routines::step(Running& running) {
    const Routine::Handle handle = running.routine.m_handle;
    running.stepping = true;
    handle.resume();
    running.stepping = false;
    running.pausedIn = m_clock.frameNumber();
    if (handle.done()) {
        running.ended = true;
        if (handle.promise().fault)
            guarded("routine", nullptr, [&] { std::rethrow_exception(handle.promise().fault); });
    } else {
        running.due = m_clock.game() + handle.promise().waiting.length();
    }
}

bool Routines::ready(const Running& running) const {
    constexpr Seconds rounding = 1e-9;
    const Wait& wait = running.routine.m_handle.promise().waiting;
    switch (wait.what()) {
    case Wait::For::time: return m_clock.game() >= running.due - rounding;
    case Wait::For::condition: return wait.done();
    default: return true;
    }
}

void Routines::resume(bool atEndOfFrame) {
    const List now = m_running;  // a copy, since steps may start and stop other routines
    for (const std::shared_ptr<Running>& running : now) {
        if (running->ended || running->stepping) continue;
        const Wait::For what = running->routine.m_handle.promise().waiting.what();
        if ((what == Wait::For::endOfFrame) != atEndOfFrame) continue;
        // A routine that began to wait in this very frame goes on in the next one at the earliest.
        if (!atEndOfFrame && running->pausedIn == m_clock.frameNumber()) continue;
        if (running->owner.gone())
            running->ended = true;
        else if (bool go = false; !guarded("condition of a routine", nullptr, [&] { go = ready(*running); }))
            running->ended = true;
        else if (go)
            step(*running);
    }
    std::erase_if(m_running, [](const std::shared_ptr<Running>& running) {
        return !running->stepping && (running->ended || running->owner.gone());
    });
}

void Routines::update() { resume(false); }
void Routines::endOfFrame() { resume(true); }
