#pragma once

#include "sound/Limiter.h"
#include "sound/SoundClip.h"

#include <array>
#include <atomic>
#include <mutex>

// A sound that is being played. The main thread sets how it sounds, a second thread decodes ahead, and a
// third one mixes. They only share the atomic numbers here.
class Voice {
public:
    Voice(std::shared_ptr<const SoundClip> clip, bool loop, Seconds from = 0);

    std::atomic<float> left = 0, right = 0;  // volume in each ear
    std::atomic<float> pitch = 1;
    std::atomic<bool> sounding = false;  // while false, it only decodes

    bool decodeAhead();  // false when there is nothing to decode at the moment
    // Whether the sound has been played to its end. Only the thread that decodes may ask.
    [[nodiscard]] bool over() const { return m_decoded && m_read == m_written; }
    void addTo(std::span<float> stereo, int rate);

private:
    struct Moment {
        float left = 0, right = 0;
    };
    Moment nextMoment();

    SoundReader m_reader;
    int m_clipRate;
    bool m_decoded = false;

    // Pieces of sound that are decoded but not yet mixed. The thread that decodes moves `m_written`, the one
    // that mixes moves `m_read`.
    std::array<std::shared_ptr<const Samples>, 4> m_stretches;
    std::atomic<unsigned> m_written = 0, m_read = 0;

    // Used only by the thread that mixes.
    std::size_t m_at = 0;
    double m_between = 1;  // place between `m_before` (0) and `m_now` (1)
    Moment m_before, m_now;
    float m_lastLeft = -1, m_lastRight = -1;
};

// All sounds that are being played, and their mix.
class Voices {
public:
    static constexpr std::size_t most = 32;

    void add(std::shared_ptr<Voice> voice);
    void remove(const std::shared_ptr<Voice>& voice);
    [[nodiscard]] bool empty();
    // Decodes ahead, and removes sounds that are over. False when everything is decoded far enough.
    bool decodeAhead();
    void mix(std::span<float> stereo, int rate);  // never waits for decoding

private:
    using List = std::vector<std::shared_ptr<Voice>>;
    std::mutex m_changing;  // never locked for longer than a moment
    List m_voices;
    // Used only by the thread that mixes.
    List m_mixing;  // kept, so that mixing allocates nothing
    Limiter m_limiter;
};
