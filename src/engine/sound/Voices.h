#pragma once

#include "sound/SoundClip.h"

#include <array>
#include <atomic>
#include <mutex>

// One sound being heard. The main thread sets how, a second thread decodes ahead, a third one takes the samples; they
// meet only in these few numbers.
class Voice {
public:
    Voice(std::shared_ptr<const SoundClip> clip, bool loop);

    std::atomic<float> left = 0, right = 0;  // loudness in each ear
    std::atomic<float> pitch = 1;
    std::atomic<bool> sounding = false;  // until then it only decodes

    bool decodeAhead();  // false when there is nothing to do at the moment
    // Asked by the thread that decodes.
    [[nodiscard]] bool over() const { return decoded_ && read_ == written_; }
    void addTo(std::span<float> stereo, int rate);

private:
    struct Moment {
        float left = 0, right = 0;
    };
    Moment nextMoment();

    SoundReader reader_;
    int clipRate_;
    bool decoded_ = false;

    // Decoded stretches on their way to the listener. Each counter is moved by one side alone.
    std::array<std::shared_ptr<const Samples>, 4> stretches_;
    std::atomic<unsigned> written_ = 0, read_ = 0;

    // Of the listening side.
    std::size_t at_ = 0;
    double between_ = 1;  // how far from `before_` to `now_`
    Moment before_, now_;
    float lastLeft_ = -1, lastRight_ = -1;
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
    std::mutex changing_;  // held for a few instructions only
    List voices_;
    List mixing_;  // of the thread that mixes, kept so that it allocates nothing
};
