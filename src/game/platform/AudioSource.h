#pragma once

#include "scene/ComponentType.h"
#include "sound/SoundClip.h"
#include "sound/Sounds.h"

// A sound on an object. It plays as the object appears, or when somebody calls Play; on a piece of the board one that
// waits is heard when the piece goes.
class AudioSource : public Component {
public:
    void Play();
    [[nodiscard]] bool playing() const;
    // Leaves when it sounds to somebody else.
    void waitForPlay() { playsAtOnce_ = loop_ = false; }

    [[nodiscard]] const Asset<SoundClip>& clip() const { return clip_; }
    [[nodiscard]] bool playsAtOnce() const { return playsAtOnce_; }
    [[nodiscard]] float volume() const { return volume_; }

    static constexpr auto record() {
        using A = AudioSource;
        return fields(field(&A::clip_, "clip"), field(&A::playsAtOnce_, "playsAtOnce"),
            field(&A::delay_, "delay"), field(&A::volume_, "volume"), field(&A::loop_, "loop"));
    }
    static constexpr auto methods() { return std::tuple{method("Play", &AudioSource::Play)}; }

protected:
    void start() override;
    void destroy() override;

private:
    Asset<SoundClip> clip_;
    bool playsAtOnce_ = true;
    bool loop_ = false;
    float delay_ = 0;
    float volume_ = 1;
    SoundId playing_ = SoundId::none;
};
