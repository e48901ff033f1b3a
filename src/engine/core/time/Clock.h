#pragma once

#include <cstdint>
#include <string>

// Times and lengths of time are seconds; names say so where they are not.
using Seconds = double;

// The one clock behind frame time, game time, real time, the device's boot
// time and the wall clocks.
// A program runs it on the machine's own clocks; tests and pictures turn it by hand, and then every
// time moves together.
class Clock {
public:
    enum class Drive { machine, byHand };
    explicit Clock(Drive drive = Drive::machine);

    void nextFrame();              // on the machine: takes the time that passed since the last frame
    void nextFrame(Seconds real);  // by hand
    [[nodiscard]] bool byHand() const { return m_drive == Drive::byHand; }

    [[nodiscard]] Seconds frame() const { return m_frame; }          // scaled length of this frame
    [[nodiscard]] Seconds realFrame() const { return m_realFrame; }  // the same, not scaled
    [[nodiscard]] Seconds game() const { return m_game; }            // sum of the frames
    [[nodiscard]] Seconds real() const { return m_real; }            // since the start, not scaled
    [[nodiscard]] std::int64_t frameNumber() const { return m_frameNumber; }

    [[nodiscard]] float timeScale() const { return m_timeScale; }
    void setTimeScale(float scale) { m_timeScale = scale; }

    [[nodiscard]] std::int64_t bootMilliseconds() const;  // since the device started, its sleep included
    [[nodiscard]] std::string bootId() const;             // another one each time the device starts
    [[nodiscard]] std::int64_t utcMilliseconds() const;   // since 1970
    // Local time, counted as if it were UTC.
    [[nodiscard]] std::int64_t toLocal(std::int64_t utcMilliseconds) const;
    [[nodiscard]] std::int64_t toUtc(std::int64_t localMilliseconds) const;
    [[nodiscard]] std::int64_t localMilliseconds() const { return toLocal(utcMilliseconds()); }

    // By hand only: what the device's clocks show, and how far its zone is ahead of UTC.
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
