#pragma once

#include "RobotFinger.h"

#include <span>

// A row of a script: the button to press, and the object that must be seen within `wait` seconds, if needed
// with its text.
struct QAStep {
    std::string_view press = {};  // pressed as soon as possible; empty: nothing is pressed
    Seconds wait = 10;
    std::string_view there = {};
    std::string_view text = {};  // the first text in the object `there` or below it
    // A file for a picture of the screen at the end of this row, in the folder of the player's files. Empty:
    // no picture is taken.
    std::string_view picture = {};
};

// Plays scripts one after the other, and logs the result of each row. The script goes on after a row
// that fails.
class QATestRunner : public Component {
public:
    void play(std::span<const QAStep> script) { m_scripts.push_back(script); }
    [[nodiscard]] bool done() const { return m_scripts.empty(); }
    Event<const QAStep&, bool> OnResult;

protected:
    void start() override;
    void frame() override;

private:
    [[nodiscard]] bool holds(const QAStep& step) const;
    void finish(const QAStep& step, bool held);

    std::optional<RobotFinger> m_finger;
    std::vector<std::span<const QAStep>> m_scripts;
    std::size_t m_step = 0;
    Seconds m_time = 0;
    bool m_pressed = false;
};

// Two scripts. The first goes from the first screen into the first level, the second through the quest after
// that level. Somebody else has to win the level.
std::span<const QAStep> scriptOfOpening(), scriptOfFirstQuest();
