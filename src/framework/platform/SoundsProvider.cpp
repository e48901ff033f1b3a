/*
 * Turns game events and clips into calls to `m_sounds`. Requested events wait in
 * `m_requestedEvents` until `frame` plays them, while `play` starts a clip at once and notes it.
 * `frame` then empties both lists, and without that no clip given to `play` could sound a second
 * time. `PlaySoundEvent` and `playRising` pass these lists by and sound on each call.
 */
#include "platform/SoundsProvider.h"

#include "base/Random.h"
#include "catalogue/FallingTypes.h"
#include "content/ContentName.h"

#include <algorithm>
#include <cmath>

void SoundsProvider::RequestPlaySound(SOUND_EVENTS soundEvent) {
    if (soundEvent != SOUND_EVENTS_EMPTY &&
        std::ranges::find(m_requestedEvents, soundEvent) == m_requestedEvents.end())
        m_requestedEvents.push_back(soundEvent);
}

void SoundsProvider::RequestTileFallingSound(EPieceType type) {
    // Compares enum values, so the colours must stay between these two in the enum.
    if (isWithin(type, CLIMBING_COLOR_ANIMATED_BLOCKER_RED, CLIMBING_COLOR_ANIMATED_BLOCKER_ORANGE))
        RequestPlaySound(SOUND_EVENTS_KIWIBIRD_FALL);
}

void SoundsProvider::frame() {
    for (SOUND_EVENTS event : m_requestedEvents) PlaySoundEvent(event, 0);
    m_requestedEvents.clear();
    m_playingAudioClips.clear();
}

void SoundsProvider::play(const Asset<SoundClip>& clip, float volume) {
    if (!clip || std::ranges::find(m_playingAudioClips, clip.get()) != m_playingAudioClips.end()) return;
    m_playingAudioClips.push_back(clip.get());
    m_sounds.play(clip.shared(), {.group = "effects", .volume = volume});
}

void SoundsProvider::playRising(const Asset<SoundClip>& clip, float volume) {
    constexpr int halfTones[] = {0, 2, 4, 7, 9, 12, 14, 16};  // pentatonic; higher would be shrill
    constexpr Seconds pause = 1.5;
    if (!clip) return;
    auto row = std::ranges::find(m_rows, clip.get(), &Row::clip);
    if (row == m_rows.end()) row = m_rows.insert(row, Row{clip.get()});
    const Seconds now = m_sounds.clock().real();
    // A new row's `last` lies far in the past, so its first sound takes step 0. Sounds at most 1.5
    // seconds apart climb one step each and then stay on step 7, the last entry.
    row->step = now - row->last > pause ? 0 : std::min(row->step + 1, std::size(halfTones) - 1);
    row->last = now;
    // Twelve half tones double the pitch: 12 gives 2, and 7 gives about 1.5.
    const auto pitch = static_cast<float>(std::exp2(halfTones[row->step] / 12.0));
    m_sounds.play(clip.shared(), {.group = "effects", .volume = volume, .pitch = pitch});
}

int SoundsProvider::versionsOf(SOUND_EVENTS soundEvent) {
    switch (soundEvent) {
    case SOUND_EVENTS_TILES_QUORB: return 5;
    case SOUND_EVENTS_POWERUP_COLLECT: return 4;
    default: return 0;
    }
}

void SoundsProvider::PlaySoundEvent(SOUND_EVENTS soundEvent, float delay) {
    constexpr std::string_view prefix = "SOUND_EVENTS_";
    if (soundEvent == SOUND_EVENTS_EMPTY || soundEvent == SOUND_EVENTS_COUNT) return;
    std::string key = "sounds/" + contentName(enumName(soundEvent).substr(prefix.size()));
    if (const int versions = versionsOf(soundEvent); versions > 0)
        key += fmt::format("-{}", m_random.range(1, versions + 1));
    m_sounds.play(m_assets.load<SoundClip>(key).shared(), {.group = "effects", .after = delay});
}
