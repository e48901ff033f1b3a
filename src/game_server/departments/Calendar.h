#pragma once

#include "departments/Department.h"

// Tells when the events for all players run. None runs without `beginYear` or `add`, so that no event gets
// into a test that is about something else.
class Calendar : public Department {
public:
    enum class Kind { booster, rainbow, arena, clubChest, relics, flowers, seashells };
    struct Run {
        Kind kind;
        std::int64_t start, end;  // in seconds since 1970
    };

    explicit Calendar(GameServer& server);
    void beginYear() { m_year = true; }  // all kinds of events run by turns, for ever
    void add(const Run& run) { m_added.push_back(run); }

    // The run that begins at this time, by which games name it. None if there is no such run.
    [[nodiscard]] std::optional<Run> runFrom(std::int64_t start) const;
    // The runs of the last and the next weeks.
    [[nodiscard]] std::vector<Run> runsAround(std::int64_t now) const;
    static std::string_view nameOf(Kind kind);

private:
    std::vector<Run> m_added;
    bool m_year = false;
};
