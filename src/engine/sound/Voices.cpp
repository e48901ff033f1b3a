/*
 * Plays clips through a small ring of decoded stretches in each voice. One thread fills the rings
 * through Voices::decodeAhead. Another empties them through Voices::mix, where each voice is
 * brought to the output's rate and added to the sum, which is then limited. The two meet in the
 * ring's counters and, briefly, under the list's lock, so slow decoding costs silence and not a
 * wait.
 */
#include "sound/Voices.h"

#include <algorithm>

Voice::Voice(std::shared_ptr<const SoundClip> clip, bool loop, Seconds from)
    : m_reader(clip, loop, from), m_clipRate(clip->rate()) {}

bool Voice::decodeAhead() {
    const unsigned written = m_written.load(std::memory_order_relaxed);
    // The counters only grow and wrap around as unsigned numbers, so their difference is how many
    // stretches wait: written 6 and read 2 make 4, a full ring.
    if (m_decoded || written - m_read.load(std::memory_order_acquire) == m_stretches.size()) return false;
    std::shared_ptr<const Samples> samples = m_reader.next();
    if (!samples) {
        m_decoded = true;
        return false;
    }
    m_stretches[written % m_stretches.size()] = std::move(samples);
    // Moved only after the slot is filled, so the mixing thread never reads a slot that is still
    // being written.
    m_written.store(written + 1, std::memory_order_release);
    return true;
}

Voice::Moment Voice::nextMoment() {
    for (;;) {
        const unsigned read = m_read.load(std::memory_order_relaxed);
        if (read == m_written.load(std::memory_order_acquire))
            return {};  // over, or not decoded yet: silence
        const Samples& samples = *m_stretches[read % m_stretches.size()];
        if (m_at < samples.moments()) {
            constexpr float full = 32768;
            const auto channels = static_cast<std::size_t>(samples.channels);
            const std::int16_t* values = &samples.values[m_at++ * channels];
            return {static_cast<float>(values[0]) / full, static_cast<float>(values[channels - 1]) / full};
        }
        m_at = 0;
        // From here on the decoding thread may overwrite the slot, so `samples` must not be used
        // any more.
        m_read.store(read + 1, std::memory_order_release);
    }
}

void Voice::addTo(std::span<float> stereo, int rate) {
    if (!sounding || stereo.empty()) return;
    // Loudness glides to where it should be: steps would click.
    const float toLeft = left, toRight = right;
    if (m_lastLeft < 0) {
        m_lastLeft = toLeft;
        m_lastRight = toRight;
    }
    const float part = 2 / static_cast<float>(stereo.size());
    // Clip moments per output moment: at pitch 1, a clip of 22050 Hz played at 44100 Hz gives 0.5,
    // so each clip moment lasts for two. With a step above 1, the inner loop skips moments.
    const double step = static_cast<double>(pitch) * m_clipRate / rate;
    float glide = 0;
    for (std::size_t i = 0; i + 1 < stereo.size(); i += 2, glide += part) {
        for (; m_between >= 1; m_between -= 1) m_before = std::exchange(m_now, nextMoment());
        const auto way = static_cast<float>(m_between);
        stereo[i] += std::lerp(m_before.left, m_now.left, way) * std::lerp(m_lastLeft, toLeft, glide);
        stereo[i + 1] += std::lerp(m_before.right, m_now.right, way) * std::lerp(m_lastRight, toRight, glide);
        m_between += step;
    }
    m_lastLeft = toLeft;
    m_lastRight = toRight;
}

bool Voices::empty() {
    const std::lock_guard lock(m_changing);
    return m_voices.empty();
}

void Voices::add(std::shared_ptr<Voice> voice) {
    const std::lock_guard lock(m_changing);
    m_voices.push_back(std::move(voice));
}

void Voices::remove(const std::shared_ptr<Voice>& voice) {
    const std::lock_guard lock(m_changing);
    std::erase(m_voices, voice);
}

bool Voices::decodeAhead() {
    List voices;
    {
        const std::lock_guard lock(m_changing);
        std::erase_if(m_voices, [](const std::shared_ptr<Voice>& voice) { return voice->over(); });
        voices = m_voices;
    }
    bool busy = false;
    // Works on a copy, so the slow part runs without the lock. `|=` doesn't stop at the first busy
    // voice, so each one gets its turn.
    for (const std::shared_ptr<Voice>& voice : voices) busy |= voice->decodeAhead();
    return busy;
}

void Voices::mix(std::span<float> stereo, int rate) {
    {
        const std::lock_guard lock(m_changing);
        m_mixing = m_voices;
    }
    std::ranges::fill(stereo, 0.f);
    for (const std::shared_ptr<Voice>& voice : m_mixing) voice->addTo(stereo, rate);
    m_limiter.limit(stereo);
    m_mixing.clear();
}
