/*
 * Lets objects in a scene play sounds, change the music and set the mixer's mood. The components
 * find the manager through the scene's shared AudioAccess and make no sound when it is null. Most
 * of the work hangs on start() and destroy(): what one begins, the other ends or puts back. Moods
 * go through a stack that the whole scene shares, and after each change the mixer moves to the
 * entry that is then last.
 */
#include "platform/AudioComponents.h"

#include "platform/AudioManager.h"
#include "platform/AudioSource.h"
#include "player/ids/DeviceIds.h"
#include "ui/Toggle.h"

#include <algorithm>

// ---- A sound on an object -----------------------------------------------------------------------

void AudioSource::start() {
    if (m_playsAtOnce) Play();
}

// A rising sound leaves m_playing as it was, so playing() tells only of sounds started by the
// second branch. Playing again overwrites the id, and the earlier sound can then no longer be
// asked about or stopped from here.
void AudioSource::Play() {
    const Ref<AudioManager>& audio = scene().shared<AudioAccess>().manager;
    if (audio && m_rises)
        audio->getSoundsProvider().playRising(m_clip, m_volume);
    else if (audio)
        m_playing =
            audio->sounds().play(m_clip.shared(), {.group = "effects", .volume = m_volume, .loop = m_loop});
}

bool AudioSource::playing() const {
    const Ref<AudioManager>& audio = scene().shared<AudioAccess>().manager;
    return audio && audio->sounds().playing(m_playing);
}

// Short sounds go on when their object is destroyed.
void AudioSource::destroy() {
    const Ref<AudioManager>& audio = scene().shared<AudioAccess>().manager;
    // A loop has no end of its own, so it has to be stopped here.
    if (m_loop && audio) audio->sounds().stop(m_playing, 0.2);
    if (m_last && audio) audio->getSoundsProvider().play(m_last, m_volume);
}

void SoundsProviderExecutor::RequestPlaySound() {
    if (const Ref<AudioManager>& audio = scene().shared<AudioAccess>().manager)
        audio->getSoundsProvider().RequestPlaySound(m_soundEvent);
}

// ---- The player's switches ----------------------------------------------------------------------

void AudioMute::start() {
    auto* const toggle = object().get<Toggle>();
    const Ref<AudioManager>& audio = scene().shared<AudioAccess>().manager;
    if (!toggle || !audio) return;
    const WhiteboardEntry setting =
        audio->player().GetData(audioGroupName == AudioGroupName::Music ? MUSIC : SOUNDF_EFFECTS);
    // The toggle is the reverse of the setting: a stored 0 shows as on. It is set before OnChange
    // is connected, so showing the stored value can't run the handler below.
    toggle->setOnQuietly(setting->Value() == 0);
    toggle->OnChange.connect(*this, [this, setting, audio](bool muted) {
        // AudioManager listens to this entry's OnValueChange and sets the volume from it. The
        // value is stored first, so that listeners of OnPlayerSettings already read the new one.
        setting->SetValue(muted ? 0 : 1);
        if (audio) audio->OnPlayerSettings(audioGroupName == AudioGroupName::Music ? "Music" : "Sounds");
    });
}

// ---- Moods --------------------------------------------------------------------------------------

namespace {

// The moods that hold now, the latest one last: `scene.shared<Moods>()`.
struct Moods {
    // The pointer is only a key for finding the entry again and is never followed.
    std::vector<std::pair<const SnapshotSwitcher*, std::string>> stack;
};

// With no mood left the mixer goes to "WinPopup", which AudioManager defines with the music at 0,
// its normal level. If "Quiet" is followed by a second mood and "Quiet" ends first, the second
// stays last and goes on holding.
void changeMood(Scene& scene, float over) {
    const Ref<AudioManager>& audio = scene.shared<AudioAccess>().manager;
    const Moods& moods = scene.shared<Moods>();
    if (audio)
        audio->sounds().mixer().transitionTo(
            moods.stack.empty() ? "WinPopup" : moods.stack.back().second, over);
}

}  // namespace

void SnapshotSwitcher::start() {
    if (m_snapshot.empty()) return;
    scene().shared<Moods>().stack.emplace_back(this, m_snapshot);
    changeMood(scene(), m_timeToSwitchIn);
    if (m_lasts > 0)
        scene().tweens().call(
            m_lasts, [this] { end(); }, this);
}

// May run twice, from the timer and from destroy(). The second run finds no entry to erase and so
// starts no transition.
void SnapshotSwitcher::end() {
    if (std::erase_if(
            scene().shared<Moods>().stack, [this](const auto& mood) { return mood.first == this; }) > 0)
        changeMood(scene(), m_timeToSwitchOut);
}

void TuneSwitcher::start() {
    const Ref<AudioManager>& audio = scene().shared<AudioAccess>().manager;
    if (!audio || m_tune.empty()) return;
    // Has to be read before the switch, which overwrites track(). If no music was chosen before,
    // it stays empty and destroy() leaves the new tune playing.
    m_before = audio->track();
    audio->switchBgMusic(m_tune);
}

// Brings back the earlier tune, unless another screen has chosen its own meanwhile.
void TuneSwitcher::destroy() {
    const Ref<AudioManager>& audio = scene().shared<AudioAccess>().manager;
    if (audio && !m_before.empty() && audio->track() == m_tune) audio->switchBgMusic(m_before);
}

void addAudioComponents(ComponentTypes& types) {
    types.add<AudioSource, SoundsProviderExecutor, AudioMute, SnapshotSwitcher, TuneSwitcher>();
}
