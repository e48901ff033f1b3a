#pragma once

#include "Report.h"

#include <deque>
#include <fstream>
#include <functional>
#include <map>
#include <mutex>

// The notes of one robot. Each line is written to disk at once, so it isn't lost when the game crashes.
//
// Errors in the game's log become findings automatically. Each gets a picture, which is taken at the next
// call of `look`.
class Diary {
public:
    Diary(const Path& folder, std::string name, std::string again);
    ~Diary();
    Diary(const Diary&) = delete;
    Diary& operator=(const Diary&) = delete;

    void press(const std::string& what);
    void count(std::string_view what, int amount = 1);  // adds to one of the numbers at the top of the report
    void find(int weight, std::string title, std::string what = {});
    void look();  // notes new errors in the log
    // True for errors that aren't the game's fault.
    std::function<bool(const std::string& error)> isExplained;

    // Takes a picture of the robot's screen. Empty: there is no screen.
    std::function<void(const Path& file)> takePicture;

    // The content of a diary. It can also be read after the robot has crashed.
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
