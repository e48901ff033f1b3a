#pragma once

#include "sound/Limiter.h"
#include "sound/SoundClip.h"

#include <array>
#include <atomic>
#include <mutex>

// One sound being heard. The main thread sets how it sounds, a second thread decodes ahead, a third
// one takes the samples; they meet only in these few numbers.
class Voice {
public:
    Voice(std::shared_ptr<const SoundClip> clip, bool loop, Seconds from = 0);

    std::atomic<float> left = 0, right = 0;  // loudness in each ear
    std::atomic<float> pitch = 1;
    std::atomic<bool> sounding = false;  // until then it only decodes

    bool decodeAhead();  // false when there is nothing to do at the moment
    // Asked by the thread that decodes.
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

    // Decoded stretches on their way to the listener. Each counter is moved by one side alone.
    std::array<std::shared_ptr<const Samples>, 4> m_stretches;
    std::atomic<unsigned> m_written = 0, m_read = 0;

    // Used only by the listening side.
    std::size_t m_at = 0;
    double m_between = 1;  // how far from `m_before` to `m_now`
    Moment m_before, m_now;
    float m_lastLeft = -1, m_lastRight = -1;
};

// All that is heard now, put together.
class Voices {
public:
    static constexpr std::size_t most = 32;

    void add(std::shared_ptr<Voice> voice);
    void remove(const std::shared_ptr<Voice>& voice);
    [[nodiscard]] bool empty();
    // Also drops what has been heard to its end. False when everything is decoded far enough.
    bool decodeAhead();
    void mix(std::span<float> stereo, int rate);  // never waits for decoding

private:
    using List = std::vector<std::shared_ptr<Voice>>;
    std::mutex m_changing;  // held for a few instructions only
    List m_voices;
    // Used only by the thread that mixes.
    List m_mixing;  // kept so that it allocates nothing
    Limiter m_limiter;
};
