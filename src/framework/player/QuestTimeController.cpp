#include "player/QuestTimeController.h"

#include "base/Faults.h"
#include "player/MonotonicTimer.h"
#include "player/Whiteboard.h"

namespace {
constexpr std::int64_t refTime = 1'483'228'800;  // 2017-01-01 00:00, read as if the zone were UTC
}

int QuestTimeController::secondsNow() const {
    return static_cast<int>(scene().clock().localMilliseconds() / 1000 - refTime);
}

int QuestTimeController::SetSingleTimerJob(int id, int seconds, Handler handler) {
    const int due = withinValue(std::int64_t{secondsNow()} + seconds);
    m_jobs[id] = {due, std::move(handler)};
    return due;
}

int QuestTimeController::GetRemaninigTime(int due) const {
    return withinValue(std::int64_t{due} - secondsNow());
}

void QuestTimeController::frame() {
    const auto due =
        std::ranges::find_if(m_jobs, [now = secondsNow()](const auto& job) { return job.second.due <= now; });
    if (due != m_jobs.end()) {
        const auto job = m_jobs.extract(due);  // taken out first: its handler may set the same number anew
        guarded("timer job", nullptr, [&] { job.mapped().handler(job.key()); });
        return;
    }
    if (m_registeredCallbacks.empty()) return;
    const MonotonicTimer* clock = scene().get<MonotonicTimer>();
    while (clock && !m_registeredCallbacks.empty() &&
           m_registeredCallbacks.begin()->first <= clock->GetCurrentDateTime()) {
        const auto callback = m_registeredCallbacks.extract(m_registeredCallbacks.begin());
        guarded("delayed callback", nullptr, callback.mapped());
    }
}
