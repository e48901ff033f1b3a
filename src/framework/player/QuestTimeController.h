#pragma once

#include "player/Singleton.h"

#include <map>

class MonotonicTimer;

// Jobs by number, each done once. Their times are by the device's own wall clock, in seconds since the
// beginning of 2017. At most one job runs in a frame. Jobs survive reloads; after a restart of the program
// their owners set them again.
class QuestTimeController : public Singleton<QuestTimeController> {
public:
    enum JobId : int {
        WatchID = -2,
        LifeWatchID = -3,
        PayedUserID = -4,
        DynamicBalanceID = -5,
        LoadLevelsID = -6,
        coreGameSettingsID = -7,
        LoadSpecialOfferID = -8,
    };
    using Handler = std::function<void(int id)>;

    // Replaces an earlier job of the same number. Returns the due time, for callers that keep it.
    int SetSingleTimerJob(int id, int seconds, Handler handler);
    [[nodiscard]] int GetRemaninigTime(int due) const;  // below 0 when past
    void RemoveSingleTimerJob(int id) { m_jobs.erase(id); }

    // Calls back at a time of the game's clock, in a frame in which no job is due.
    void AddCallback(std::int64_t when, std::function<void()> callback) {
        m_registeredCallbacks.emplace(when, std::move(callback));
    }
    void RemoveAllCallbacks() { m_registeredCallbacks.clear(); }

protected:
    void frame() override;
    void applicationQuits() override { m_jobs.clear(); }

private:
    struct Job {
        int due;
        Handler handler;
    };
    [[nodiscard]] int secondsNow() const;
    std::map<int, Job> m_jobs;
    std::multimap<std::int64_t, std::function<void()>> m_registeredCallbacks;
};
