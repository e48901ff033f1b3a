#pragma once

#include "data/Record.h"
#include "files/Files.h"

// Something that a robot came upon, as whoever mends it wants to read it.
struct Finding {
    int weight = 0;  // the heaviest comes first
    std::string title, what;
    std::string picture;               // a file beside the report
    std::vector<std::string> presses;  // the last ones before it
    std::string again;                 // the command that leads there once more
    int times = 1;
    RECORD(Finding, weight, title, what, picture, presses, again, times)
};

// One of many things that are measured alike, and the range in which its value should be: all from
// 0 to 100.
struct Bar {
    std::string name;
    int value = 0, least = 0, most = 100;
    [[nodiscard]] bool isInPlace() const { return least <= value && value <= most; }
};

// What robots found, on one page that is read in a minute: the answer, some numbers, then what is worst.
struct Report {
    std::string question, answerWhenGood;
    std::vector<std::pair<std::string, std::string>> numbers = {};  // "41 min", "playing"
    std::vector<Bar> bars = {};
    std::string note = {};  // a remark on all of this
    std::vector<Finding> findings = {};
    std::size_t said = 8;  // findings in the terminal, at most

    void add(Finding finding);  // a finding that is there already only happens once more
    // Leaves report.html in the folder, if one is given, and says the most important of it in the
    // terminal. Returns 1 when there is something to mend.
    [[nodiscard]] int deliver(const Path& folder);

private:
    [[nodiscard]] std::string page() const;
    [[nodiscard]] std::string chart() const;
};
