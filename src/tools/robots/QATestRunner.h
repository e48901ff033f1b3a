#pragma once

#include "RobotFinger.h"

#include <span>

// A row of a script: what to press, and what has to be seen within so much time, with its words if
// they matter.
struct QAStep {
    std::string_view press = {};  // as soon as it can be pressed; empty: only look
    Seconds wait = 10;
    std::string_view there = {};
    std::string_view text = {};     // words of the first text there or below
    std::string_view picture = {};  // a file that is written then, beside the player's files
};

// Plays scripts one after the other, and logs for each row whether it held. After a row that
// doesn't hold, the script goes on.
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

// The game's opening: from the first screen into the first level, which somebody else wins, and
// what its star mends.
std::span<const QAStep> scriptOfOpening(), scriptOfFirstQuest();
