#pragma once

#include "base/Random.h"
#include "catalogue/PieceTypes.h"
#include "catalogue/ViewTypes.h"
#include "scene/Asset.h"
#include "sound/Sounds.h"

#include <vector>

// The game's sounds by event. A sound bears the event's name: `sounds/crab-move` is SOUND_EVENTS_CRAB_MOVE.
class SoundsProvider {
public:
    SoundsProvider(AssetSource& assets, Sounds& sounds) : m_assets(assets), m_sounds(sounds) {}

    // Plays the sound once in a frame, however many ask for it.
    void RequestPlaySound(SOUND_EVENTS soundEvent);
    void RequestTileFallingSound(EPieceType type);
    void PlayDelayedSound(SOUND_EVENTS soundEvent, float delay) { PlaySoundEvent(soundEvent, delay); }
    void PlaySoundEvent(SOUND_EVENTS soundEvent, float delay);
    // Plays any other sound, by its key or as a clip. However many ask for it in a frame, it plays once.
    void play(std::string_view key) { play(m_assets.load<SoundClip>(key)); }
    void play(const Asset<SoundClip>& clip, float volume = 1);
    // For things that arrive one after the other: each sounds a little higher than the one before,
    // until there is a pause.
    void playRising(std::string_view key) { playRising(m_assets.load<SoundClip>(key)); }
    void playRising(const Asset<SoundClip>& clip, float volume = 1);
    void frame();  // plays the events that were requested, in that order
    // The number of versions of a sound that is heard all the time: "tiles-quorb-1" and so on. One of them is
    // drawn each time. 0: the sound has only one.
    [[nodiscard]] static int versionsOf(SOUND_EVENTS soundEvent);

private:
    AssetSource& m_assets;
    Sounds& m_sounds;
    LooseRandom m_random;
    std::vector<SOUND_EVENTS> m_requestedEvents;
    std::vector<const SoundClip*> m_playingAudioClips;  // the clips that have begun in this frame

    struct Row {
        const SoundClip* clip = nullptr;
        std::size_t step = 0;
        Seconds last = -1e9;
    };
    std::vector<Row> m_rows;  // one for each rising sound
};
