#pragma once

#include <cstdint>

// Times and lengths of time are seconds; names say so where they are not.
using Seconds = double;

// The one clock behind frame time, game time, real time, the device's boot time and the wall clocks.
// A program runs it on the machine's own clocks; tests and pictures turn it by hand, and then every time moves
// together.
class Clock {
public:
    enum class Drive { machine, byHand };
    explicit Clock(Drive drive = Drive::machine);

    void nextFrame();              // on the machine: takes the time that passed since the last frame
    void nextFrame(Seconds real);  // by hand
    [[nodiscard]] bool byHand() const { return drive_ == Drive::byHand; }

    [[nodiscard]] Seconds frame() const { return frame_; }          // scaled length of this frame
    [[nodiscard]] Seconds realFrame() const { return realFrame_; }  // the same, not scaled
    [[nodiscard]] Seconds game() const { return game_; }            // sum of the frames
    [[nodiscard]] Seconds real() const { return real_; }            // since the start, not scaled
    [[nodiscard]] std::int64_t frameNumber() const { return frameNumber_; }

    [[nodiscard]] float timeScale() const { return timeScale_; }
    void setTimeScale(float scale) { timeScale_ = scale; }

    [[nodiscard]] std::int64_t bootMilliseconds() const;  // since the device started, its sleep included
    [[nodiscard]] std::int64_t utcMilliseconds() const;   // since 1970
    [[nodiscard]] std::int64_t toLocal(std::int64_t utcMilliseconds) const;  // read as if it were UTC
    [[nodiscard]] std::int64_t toUtc(std::int64_t localMilliseconds) const;
    [[nodiscard]] std::int64_t localMilliseconds() const { return toLocal(utcMilliseconds()); }

    // By hand only: what the device's clocks show, and how far its zone is ahead of UTC.
    void setUtc(std::int64_t milliseconds) { utcAtZero_ = milliseconds - handMilliseconds(); }
    void setBoot(std::int64_t milliseconds) { bootAtZero_ = milliseconds - handMilliseconds(); }
    void setZone(std::int64_t aheadMilliseconds) { zone_ = aheadMilliseconds; }

private:
    [[nodiscard]] std::int64_t handMilliseconds() const;
    [[nodiscard]] std::int64_t zoneAt(std::int64_t utcMilliseconds) const;

    Drive drive_;
    Seconds frame_ = 0, realFrame_ = 0, game_ = 0, real_ = 0;
    Seconds machineAtFrame_ = 0;
    std::int64_t frameNumber_ = 0;
    float timeScale_ = 1;
    std::int64_t utcAtZero_ = 1'767'225'600'000;  // 2026-01-01
    std::int64_t bootAtZero_ = 3'600'000;
    std::int64_t zone_ = 0;
};
