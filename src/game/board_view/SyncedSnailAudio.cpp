#include "board_view/SyncedSnailAudio.h"

#include "platform/AudioManager.h"
#include "scene/Scene.h"

#include <map>

namespace {

// When each sound may be heard again, for all snails of a scene.
struct SnailSounds {
    std::map<SOUND_EVENTS, Seconds> next;
};

void play(Scene& scene, SOUND_EVENTS sound) {
    constexpr Seconds pause = 1;
    const Seconds now = scene.clock().game();
    Seconds& next = scene.shared<SnailSounds>().next[sound];
    if (now < next) return;
    next = now + pause;
    if (const Ref<AudioManager>& audio = scene.shared<AudioAccess>().manager)
        audio->getSoundsProvider().RequestPlaySound(sound);
}

}  // namespace

void SyncedSnailAudio::AnimationEvent_SnailFold() { play(scene(), SOUND_EVENTS_SAIL_FOLD); }
void SyncedSnailAudio::AnimationEvent_SnailHit1() { play(scene(), SOUND_EVENTS_SAIL_HIT1); }
void SyncedSnailAudio::AnimationEvent_SnailHit2() { play(scene(), SOUND_EVENTS_SAIL_HIT2); }
void SyncedSnailAudio::AnimationEvent_SnailHit3() { play(scene(), SOUND_EVENTS_SAIL_HIT3); }
