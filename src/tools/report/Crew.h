#pragma once

#include "Diary.h"
#include "time/Clock.h"

// Robots that play at once, as many as there are cores, each in a process of its own. A robot that
// crashes or hangs is a finding, and the others play on.
class Crew {
public:
    explicit Crew(Path folder) : m_folder(std::move(folder)) {}

    // Adds a robot, which plays when its turn comes. `again` is the command that does the same once
    // more.
    void add(std::string name, std::string again, std::function<void(Diary&)> play) {
        m_robots.push_back({std::move(name), std::move(again), std::move(play)});
    }
    [[nodiscard]] static int cores();  // that this process may use
    Seconds patience = 60;             // how long a robot may work without noting anything

    // Plays all robots, shows in the terminal how far they are, and delivers what they found.
    [[nodiscard]] int play(Report report);

private:
    struct Robot {
        std::string name, again;
        std::function<void(Diary&)> play;
        int process = 0;
        bool hangs = false;
        // When the robot noted something last, and how long it had worked by then.
        std::filesystem::file_time_type noted = {};
        Seconds workedThen = 0;
    };
    void start(Robot& robot) const;
    void watch(Robot& robot) const;
    void readDiary(const Robot& robot, int status, Report& report, std::map<std::string, int>& counts) const;

    const Path m_folder;
    std::vector<Robot> m_robots;
};
