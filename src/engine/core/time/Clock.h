#pragma once

#include <cstdint>
#include <string>

// Times and lengths of time are seconds; names say so where they are not.
using Seconds = double;

// The one source of frame time, game time, real time, the time since the device's start, and the wall clock's
// time. Programs run it on the machine's own clocks. Tests and pictures turn it by hand; then all times
// move together.
class Clock {
public:
    enum class Drive { machine, byHand };
    explicit Clock(Drive drive = Drive::machine);

    void nextFrame();              // on the machine: takes the time that passed since the last frame
    void nextFrame(Seconds real);  // takes this time; only for a clock that is turned by hand
    [[nodiscard]] bool byHand() const { return m_drive == Drive::byHand; }

    [[nodiscard]] Seconds frame() const { return m_frame; }          // length of this frame in game time
    [[nodiscard]] Seconds realFrame() const { return m_realFrame; }  // length of this frame in real time
    [[nodiscard]] Seconds game() const { return m_game; }            // game time since the start
    [[nodiscard]] Seconds real() const { return m_real; }            // real time since the start
    [[nodiscard]] std::int64_t frameNumber() const { return m_frameNumber; }

    [[nodiscard]] float timeScale() const { return m_timeScale; }
    void setTimeScale(float scale) { m_timeScale = scale; }

    [[nodiscard]] std::int64_t bootMilliseconds() const;  // since the device started, its sleep included
    [[nodiscard]] std::string bootId() const;             // changes each time the device is started
    [[nodiscard]] std::int64_t utcMilliseconds() const;   // since 1970
    // Local time is in milliseconds since 1970, too, counted as if the local date and time were in UTC.
    [[nodiscard]] std::int64_t toLocal(std::int64_t utcMilliseconds) const;
    [[nodiscard]] std::int64_t toUtc(std::int64_t localMilliseconds) const;
    [[nodiscard]] std::int64_t localMilliseconds() const { return toLocal(utcMilliseconds()); }

    // Set the device's clocks, and how far its time zone is ahead of UTC. Only for a clock that is turned
    // by hand.
    void setUtc(std::int64_t milliseconds) { m_utcAtZero = milliseconds - handMilliseconds(); }
    void setBoot(std::int64_t milliseconds) { m_bootAtZero = milliseconds - handMilliseconds(); }
    void restartDevice(std::int64_t millisecondsAgo) {
        setBoot(millisecondsAgo);
        ++m_boots;
    }
    void setZone(std::int64_t aheadMilliseconds) { m_zone = aheadMilliseconds; }

private:
    [[nodiscard]] std::int64_t handMilliseconds() const;
    [[nodiscard]] std::int64_t zoneAt(std::int64_t utcMilliseconds) const;

    Drive m_drive;
    Seconds m_frame = 0, m_realFrame = 0, m_game = 0, m_real = 0;
    Seconds m_machineAtFrame = 0;
    std::int64_t m_frameNumber = 0;
    float m_timeScale = 1;
    std::int64_t m_utcAtZero = 1'767'225'600'000;  // 2026-01-01
    std::int64_t m_bootAtZero = 3'600'000;
    std::int64_t m_zone = 0;
    int m_boots = 1;
};
