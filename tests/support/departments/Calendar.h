#pragma once

#include "support/departments/Department.h"

// When the events of all players run. Nothing does, until somebody says so: no event gets into a test that is about something
// else.
class Calendar : public Department {
public:
    enum class Kind { booster, rainbow, arena, clubChest, relics, flowers, seashells };
    struct Run {
        Kind kind;
        std::int64_t start, end;  // in seconds since 1970
    };

    explicit Calendar(GameServer& server);
    void beginYear() { m_year = true; }  // all of them, by turns, for ever
    void add(const Run& run) { m_added.push_back(run); }

    // Games name a run by its beginning. None: there never was one.
    [[nodiscard]] std::optional<Run> runFrom(std::int64_t start) const;
    // Those of the last and the next weeks.
    [[nodiscard]] std::vector<Run> runsAround(std::int64_t now) const;
    static std::string_view nameOf(Kind kind);

private:
    std::vector<Run> m_added;
    bool m_year = false;
};
