#include "sound/Voices.h"

#include <algorithm>

Voice::Voice(std::shared_ptr<const SoundClip> clip, bool loop)
    : reader_(clip, loop), clipRate_(clip->rate()) {}

bool Voice::decodeAhead() {
    const unsigned written = written_.load(std::memory_order_relaxed);
    if (decoded_ || written - read_.load(std::memory_order_acquire) == stretches_.size()) return false;
    std::shared_ptr<const Samples> samples = reader_.next();
    if (!samples) return decoded_ = true, false;
    stretches_[written % stretches_.size()] = std::move(samples);
    written_.store(written + 1, std::memory_order_release);
    return true;
}

Voice::Moment Voice::nextMoment() {
    for (;;) {
        const unsigned read = read_.load(std::memory_order_relaxed);
        if (read == written_.load(std::memory_order_acquire)) return {};  // over, or not decoded yet: silence
        const Samples& samples = *stretches_[read % stretches_.size()];
        if (at_ < samples.moments()) {
            constexpr float full = 32768;
            const auto channels = static_cast<std::size_t>(samples.channels);
            const std::int16_t* values = &samples.values[at_++ * channels];
            return {static_cast<float>(values[0]) / full, static_cast<float>(values[channels - 1]) / full};
        }
        at_ = 0;
        read_.store(read + 1, std::memory_order_release);
    }
}

void Voice::addTo(std::span<float> stereo, int rate) {
    if (!sounding || stereo.empty()) return;
    // Loudness glides to where it should be: steps would click.
    const float toLeft = left, toRight = right;
    if (lastLeft_ < 0) lastLeft_ = toLeft, lastRight_ = toRight;
    const float part = 2 / static_cast<float>(stereo.size());
    const double step = static_cast<double>(pitch) * clipRate_ / rate;
    float glide = 0;
    for (std::size_t i = 0; i + 1 < stereo.size(); i += 2, glide += part) {
        for (; between_ >= 1; between_ -= 1) before_ = std::exchange(now_, nextMoment());
        const auto way = static_cast<float>(between_);
        stereo[i] += std::lerp(before_.left, now_.left, way) * std::lerp(lastLeft_, toLeft, glide);
        stereo[i + 1] += std::lerp(before_.right, now_.right, way) * std::lerp(lastRight_, toRight, glide);
        between_ += step;
    }
    lastLeft_ = toLeft;
    lastRight_ = toRight;
}

bool Voices::empty() {
    const std::lock_guard lock(changing_);
    return voices_.empty();
}

void Voices::add(std::shared_ptr<Voice> voice) {
    const std::lock_guard lock(changing_);
    voices_.push_back(std::move(voice));
}

void Voices::remove(const std::shared_ptr<Voice>& voice) {
    const std::lock_guard lock(changing_);
    std::erase(voices_, voice);
}

bool Voices::decodeAhead() {
    List voices;
    {
        const std::lock_guard lock(changing_);
        std::erase_if(voices_, [](const std::shared_ptr<Voice>& voice) { return voice->over(); });
        voices = voices_;
    }
    bool busy = false;
    for (const std::shared_ptr<Voice>& voice : voices) busy |= voice->decodeAhead();
    return busy;
}

void Voices::mix(std::span<float> stereo, int rate) {
    {
        const std::lock_guard lock(changing_);
        mixing_ = voices_;
    }
    std::ranges::fill(stereo, 0.f);
    for (const std::shared_ptr<Voice>& voice : mixing_) voice->addTo(stereo, rate);
    for (float& value : stereo) value = std::clamp(value, -1.f, 1.f);
    mixing_.clear();
}
