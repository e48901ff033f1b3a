#pragma once

#include "scene/ComponentType.h"
#include "sound/SoundClip.h"
#include "sound/Sounds.h"

// A sound on an object. It plays when the object appears, or when somebody calls Play. On a piece of the
// board, a sound that doesn't play at once is heard when the piece is removed. A rising sound is a little
// higher each time, as long as it is soon heard again.
class AudioSource : public Component {
public:
    void Play();
    [[nodiscard]] bool playing() const;
    // From now on the sound plays only when somebody calls Play.
    void waitForPlay() { m_playsAtOnce = m_loop = false; }

    [[nodiscard]] const Asset<SoundClip>& clip() const { return m_clip; }
    [[nodiscard]] bool playsAtOnce() const { return m_playsAtOnce; }
    [[nodiscard]] float volume() const { return m_volume; }

    static constexpr auto record() {
        using A = AudioSource;
        return fields(field(&A::m_clip, "clip"), field(&A::m_playsAtOnce, "playsAtOnce"),
            field(&A::m_volume, "volume"), field(&A::m_loop, "loop"), field(&A::m_rises, "rises"),
            field(&A::m_last, "last"));
    }
    static constexpr auto methods() { return std::tuple{method("Play", &AudioSource::Play)}; }

protected:
    void start() override;
    void destroy() override;

private:
    Asset<SoundClip> m_clip;
    Asset<SoundClip> m_last;  // heard when the object is destroyed
    bool m_playsAtOnce = true;
    bool m_loop = false;
    bool m_rises = false;
    float m_volume = 1;
    SoundId m_playing = SoundId::none;
};
