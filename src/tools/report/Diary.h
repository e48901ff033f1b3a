#pragma once

#include "Report.h"

#include <deque>
#include <fstream>
#include <functional>
#include <map>
#include <mutex>

// What one robot notes while it plays. Each line is on disk at once, so that it outlives a crash of the game.
//
// Errors that the game logs are noted as findings by themselves, with a picture of the moment in
// which the robot next looks.
class Diary {
public:
    Diary(const Path& folder, std::string name, std::string again);
    ~Diary();
    Diary(const Diary&) = delete;
    Diary& operator=(const Diary&) = delete;

    void press(const std::string& what);
    void count(std::string_view what, int amount = 1);  // adds up to a number at the head of the report
    void find(int weight, std::string title, std::string what = {});
    void look();                                                // notes the errors that were logged since
    std::function<bool(const std::string& error)> isExplained;  // such errors are none of the game's

    // Takes a picture of what the robot sees; empty: there is nothing to be seen.
    std::function<void(const Path& file)> takePicture;

    // What a diary tells afterwards, also that of a robot that has come to a sudden end.
    struct Read {
        std::vector<Finding> findings;
        std::map<std::string, int> counts;
        std::vector<std::string> lastPresses;
    };
    [[nodiscard]] static Read read(const Path& file);
    [[nodiscard]] static Path fileOf(const Path& folder, const std::string& name) {
        return folder / (name + ".diary");
    }

private:
    void write(char kind, const std::string& line);

    const Path m_folder;
    const std::string m_name, m_again;
    std::ofstream m_file;
    std::deque<std::string> m_presses;
    std::mutex m_mutex;  // errors are logged from any thread
    std::vector<std::string> m_errors;
    int m_sink, m_pictures = 0;
};
