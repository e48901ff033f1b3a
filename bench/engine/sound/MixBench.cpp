#include "support/Tone.h"

#include "sound/Voices.h"

#include <benchmark/benchmark.h>

namespace {

// The work that the sound thread does about 47 times a second, with as many sounds as can ever play at once.
void mixAllVoices(benchmark::State& state) {
    constexpr int rate = 48000;
    Voices voices;
    const auto clip = SoundClip::read(oggTone(5, 440, 2), "tone");
    for (std::size_t i = 0; i < Voices::most; ++i) {
        const auto voice = std::make_shared<Voice>(clip, true);
        voice->left = voice->right = 0.1f;
        voice->sounding = true;
        voices.add(voice);
    }
    std::vector<float> stereo(2048);
    for (auto _ : state) {
        voices.decodeAhead();
        voices.mix(stereo, rate);
    }
}
BENCHMARK(mixAllVoices)->Unit(benchmark::kMicrosecond);

}  // namespace
