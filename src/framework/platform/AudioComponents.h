#pragma once

#include "catalogue/ViewTypes.h"
#include "data/NamedEnum.h"
#include "scene/ComponentType.h"

// Plays a sound event from a template: from a button, or from a mark in a clip.
class SoundsProviderExecutor : public Component {
public:
    void RequestPlaySound();

    static constexpr auto record() {
        return fields(field(&SoundsProviderExecutor::m_soundEvent, "soundEvent"));
    }
    static constexpr auto methods() {
        return std::tuple{method("RequestPlaySound", &SoundsProviderExecutor::RequestPlaySound)};
    }

private:
    SOUND_EVENTS m_soundEvent = SOUND_EVENTS_EMPTY;
};

#define AUDIO_GROUPS(value) value(Music, 0) value(SoundEffects, 1)
NAMED_ENUM(AudioGroupName, int, AUDIO_GROUPS)

// On a toggle: silences the music or the sound effects while the toggle is on.
class AudioMute : public Component {
public:
    RECORD(AudioMute, audioGroupName)

protected:
    void start() override;

private:
    AudioGroupName audioGroupName = AudioGroupName::Music;
};

// Puts the mixer into a mood for as long as its object lives, or for as long as `lasts` says. Of
// several moods the latest holds.
class SnapshotSwitcher : public Component {
public:
    static constexpr auto record() {
        using S = SnapshotSwitcher;
        return fields(field(&S::m_snapshot, "snapshot"), field(&S::m_timeToSwitchIn, "timeToSwitchIn"),
            field(&S::m_timeToSwitchOut, "timeToSwitchOut"), field(&S::m_lasts, "lasts"));
    }

protected:
    void start() override;
    void destroy() override { end(); }

private:
    void end();

    std::string m_snapshot;
    float m_timeToSwitchIn = 0.3f;
    float m_timeToSwitchOut = 0.5f;
    float m_lasts = 0;  // seconds; 0: until the object is destroyed
};

// Plays another tune for as long as its object lives, then the one from before.
class TuneSwitcher : public Component {
public:
    static constexpr auto record() { return fields(field(&TuneSwitcher::m_tune, "tune")); }

protected:
    void start() override;
    void destroy() override;

private:
    std::string m_tune, m_before;
};

void addAudioComponents(ComponentTypes& types);
