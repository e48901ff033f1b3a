#pragma once

#include "base/Event.h"
#include "sound/Mixer.h"
#include "sound/Voices.h"

#include <future>

// Names one played sound. No number is used twice, so stopping a sound that is over does nothing.
enum class SoundId : std::int64_t { none = 0 };

struct SoundPlay {
    std::string group = {};  // of the mixer
    float volume = 1;
    float pitch = 1;  // 2 plays twice as fast and an octave higher
    float pan = 0;    // -1 left, 1 right
    bool loop = false;
    Seconds after = 0;
    Seconds from = 0;  // where to begin, the first time
    Seconds fadeIn = 0;
    int priority = 128;  // when too many sound at once, the ones with the highest number fall silent
};

// Plays sounds. Decoding and mixing have threads of their own, so no frame waits for them.
//
// Sounds begin, fade and end by the clock and their length. So all is the same on a machine without sound,
// and on a clock that is turned by hand, where nothing is heard.
class Sounds {
public:
    explicit Sounds(const Clock& clock);
    ~Sounds();
    Sounds(const Sounds&) = delete;
    Sounds& operator=(const Sounds&) = delete;

    // Plays a clip. Returns none if there is no clip. If a sound of the same clip has begun only a moment
    // ago, no second one is played, since both together would just sound louder and hollow. Then the id of
    // the first sound is returned.
    SoundId play(std::shared_ptr<const SoundClip> clip, const SoundPlay& how = {});
    void stop(SoundId id, Seconds fadeOut = 0);
    [[nodiscard]] bool playing(SoundId id) const;  // also during its delay
    // How loud the sound is now, with its fade and its group; 0 when it isn't heard.
    [[nodiscard]] float loudness(SoundId id) const;

    [[nodiscard]] bool changing() const;  // something fades, or is about to begin

    [[nodiscard]] Seconds placeIn(SoundId id) const;  // how far into its clip it is
    [[nodiscard]] Mixer& mixer() { return m_mixer; }
    [[nodiscard]] const Clock& clock() const { return m_clock; }
    Event<const SoundClip&, const SoundPlay&> OnPlay;

    void update();            // once a frame, after the clock has moved
    void pause(bool paused);  // while the program is in the background

private:
    struct Playing {
        SoundId id;
        std::shared_ptr<const SoundClip> clip;
        SoundPlay how;
        Seconds age = 0;       // below 0 during its delay
        Seconds played = 0;    // how much of the clip has been played
        Seconds fadeOut = -1;  // length of the fade at its end; below 0 while it isn't ending
        Seconds fadingFor = 0;
        std::shared_ptr<Voice> voice = {};
    };
    struct Output;
    void openOutput();
    void takeOutput();
    [[nodiscard]] Playing* hardlyApart(const SoundClip& clip, const SoundPlay& how);
    void giveVoice(Playing& playing);
    void hear(const Playing& playing) const;
    [[nodiscard]] float loudness(const Playing& playing) const;
    [[nodiscard]] const Playing* find(SoundId id) const;
    [[nodiscard]] static Seconds placeIn(const Playing& playing);

    const Clock& m_clock;
    Mixer m_mixer;
    std::vector<Playing> m_playing;
    std::int64_t m_lastId = 0;
    std::unique_ptr<Output> m_output;  // none without a device
    // Opening the device may take long, above all when there is none. Another thread does it.
    std::future<std::unique_ptr<Output>> m_opening;
    Seconds m_openAgain = 0;
    std::string m_driver;  // of the last device
    bool m_looked = false, m_paused = false;
    int m_told = 0;
};
