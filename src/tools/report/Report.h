#pragma once

#include "data/Record.h"
#include "files/Files.h"

// A fault that a robot has found, described for the person who mends it.
struct Finding {
    int weight = 0;  // findings with a higher weight come first
    std::string title, what;
    std::string picture;               // a file beside the report
    std::vector<std::string> presses;  // the last presses before the fault
    std::string again;                 // the command that leads to the fault again
    int times = 1;
    RECORD(Finding, weight, title, what, picture, presses, again, times)
};

// A bar of the report's chart: a value from 0 to 100, and the range in which it should be.
struct Bar {
    std::string name;
    int value = 0, least = 0, most = 100;
    [[nodiscard]] bool isInPlace() const { return least <= value && value <= most; }
};

// The robots' findings on one page that can be read in a minute: first the answer to the question, then some
// numbers, then the worst findings.
struct Report {
    std::string question, answerWhenGood;
    std::vector<std::pair<std::string, std::string>> numbers = {};  // "41 min", "playing"
    std::vector<Bar> bars = {};
    std::string note = {};  // a remark on the whole report
    std::vector<Finding> findings = {};
    std::size_t said = 8;  // most findings that are printed in the terminal

    void add(Finding finding);  // a finding that is already there is only counted once more
    // Writes report.html into the folder, unless its path is empty, and prints the most important findings in
    // the terminal. Returns 1 if there is something to mend.
    [[nodiscard]] int deliver(const Path& folder);

private:
    [[nodiscard]] std::string page() const;
    [[nodiscard]] std::string chart() const;
};
