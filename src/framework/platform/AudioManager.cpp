/*
 * Keeps one looping piece of music going and holds the loudness of music and effects to the
 * player's settings. The constructor publishes the manager in the scene, builds the mixer and
 * connects the handlers for settings, buttons, toggles and payments. Each change of a setting runs
 * through applySettings() to the mixer's two volume parameters. switchBgMusic() replaces the music
 * and notes where the old track stopped, so that it can go on from there.
 */
#include "platform/AudioManager.h"

#include "platform/PressedButtons.h"
#include "player/ids/DeviceIds.h"
#include "ui/Toggle.h"

namespace {

constexpr Seconds fadesOut = 0.8, fadesIn = 0.4;
constexpr float heard = 0, silent = -80;
constexpr std::string_view musicVolume = "MusicVolume", effectsVolume = "SoundEffectsVolume";

// AudioMute stores 1 for heard and 0 for muted, which give 0 and -80 here.
float volumeFor(int setting) { return setting >= 1 ? heard : silent; }

}  // namespace

AudioManager::AudioManager(
    Scene& scene, AssetSource& assets, Sounds& sounds, Whiteboard& player, Purse& purse)
    : m_assets(assets),
      m_sounds(sounds),
      m_player(player),
      m_soundsProvider(assets, sounds),
      m_musicWhiteBoardData(player.GetData(MUSIC)),
      m_soundEffectsWhiteBoardData(player.GetData(SOUNDF_EFFECTS)) {
    scene.shared<AudioAccess>().manager = this;
    // The snapshots are the mixer's moods. A group that a mood doesn't name stays as loud as it is.
    sounds.mixer() = Mixer({.groups = {{"music", heard, std::string(musicVolume)},
                                {"effects", heard, std::string(effectsVolume)}},
        .snapshots = {{"WinPopup", {{"music", 0.f}}}, {"Quiet", {{"music", -9.f}}}}});
    for (const WhiteboardEntry& setting : {m_musicWhiteBoardData, m_soundEffectsWhiteBoardData})
        setting->OnValueChange.connect(this, &AudioManager::applySettings);
    // The handlers run only on later changes, so the stored settings are applied once by hand.
    // This has to follow the assignment of the new Mixer, which would replace parameters set
    // earlier.
    applySettings();
    scene.BeforeDrawing.connect(*this, [this] { m_soundsProvider.frame(); });
    const auto click = [this] { m_soundsProvider.play("sounds/button-click"); };
    scene.shared<PressedButtons>().OnPressed.connect(*this, [click](const std::string&) { click(); });
    scene.shared<SwitchedToggles>().OnSwitched.connect(*this, click);
    // Every payment in coins sounds the same, whatever was bought.
    purse.OnMove.connect(*this, [this](const Purse::Amounts& amounts, const MoveReason&) {
        // A move may leave coins out altogether. An amount of -50 is a payment and is heard; a
        // gain of 50 is not.
        const auto coins = amounts.find(WhiteboardPredefinedId::COINS);
        if (coins != amounts.end() && coins->second < 0) m_soundsProvider.play("sounds/paid");
    });
}

// The Sounds object is only borrowed, so the looping music would go on without this.
AudioManager::~AudioManager() { m_sounds.stop(m_playing, fadesOut); }

void AudioManager::applySettings() { MuteMusicGroup(false); }

// Ending the silence works out both volumes afresh from the settings, so a group that the player
// has switched off stays silent.
void AudioManager::MuteMusicGroup(bool mute) {
    Mixer& mixer = m_sounds.mixer();
    mixer.setParameter(musicVolume, mute ? silent : volumeFor(m_musicWhiteBoardData->Value()));
    mixer.setParameter(effectsVolume, mute ? silent : volumeFor(m_soundEffectsWhiteBoardData->Value()));
}

void AudioManager::switchBgMusic(std::string_view track) {
    if (track == m_track) return;
    const bool anew = track.starts_with("scene-");  // the tune of a scene always plays from its beginning
    // The place has to be noted while m_track and m_playing still belong to the old music. If
    // "island" stops at 12 seconds, it later starts from 12. A track that was never replaced has
    // no entry yet, and the lookup below gives it 0.
    m_stoppedAt[m_track] = m_sounds.placeIn(m_playing);
    m_track = track;
    // Asked before the stop. A tune that isn't audible yet is cut off at once instead of fading
    // for 0.8 seconds.
    const bool wasHeard = m_sounds.loudness(m_playing) > 0;  // false if the tune began in this very frame
    m_sounds.stop(m_playing, wasHeard ? fadesOut : 0);
    m_playing = m_sounds.play(
        m_assets.load<SoundClip>("sounds/" + m_track).shared(), {.group = "music",
                                                                    .loop = true,
                                                                    .from = anew ? 0 : m_stoppedAt[m_track],
                                                                    .fadeIn = fadesIn,
                                                                    .priority = 0});
}
