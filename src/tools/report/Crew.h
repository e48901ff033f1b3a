#pragma once

#include "Diary.h"
#include "time/Clock.h"

// Robots that play at the same time, one on each core. Each has a process of its own. If a robot crashes or
// hangs, that is reported, and the others play on.
class Crew {
public:
    explicit Crew(Path folder) : m_folder(std::move(folder)) {}

    // Adds a robot, which plays when its turn comes. `again` is the command that repeats its game.
    void add(std::string name, std::string again, std::function<void(Diary&)> play) {
        m_robots.push_back({std::move(name), std::move(again), std::move(play)});
    }
    [[nodiscard]] static int cores();  // cores that this process may use
    Seconds patience = 60;             // how long a robot may work without noting anything

    // Lets all robots play, shows their progress in the terminal, and writes the report.
    [[nodiscard]] int play(Report report);

private:
    struct Robot {
        std::string name, again;
        std::function<void(Diary&)> play;
        int process = 0;
        bool hangs = false;
        // The time of the robot's last note, and the processor time that it had used by then.
        std::filesystem::file_time_type noted = {};
        Seconds workedThen = 0;
    };
    void start(Robot& robot) const;
    void watch(Robot& robot) const;
    void readDiary(const Robot& robot, int status, Report& report, std::map<std::string, int>& counts) const;

    const Path m_folder;
    std::vector<Robot> m_robots;
};
