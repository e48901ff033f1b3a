#pragma once

#include "clips/AnimationClip.h"
#include "clips/Channel.h"
#include "scene/ComponentType.h"

// A clip as an Animation holds it. A template gives the clip's key, or the clip itself.
struct HeldClip {
    Asset<AnimationClip> clip;
    float speed = 1;
    ClipWrap wrap = ClipWrap::once;  // the clip's own, unless setWrap changes it
    HeldClip() = default;
    explicit HeldClip(Asset<AnimationClip> of);
};
void readValue(const RecordReader& reader, const Json& json, HeldClip& value);

// Plays clips on its object and those below it, by name and one at a time. The object keeps its pose when
// a clip ends or is stopped. A call that starts a clip shows the clip's first pose before it returns.
//
// Every call that starts a clip gives its length in seconds at speed 1. When there is no such clip, it gives
// 0 and changes nothing.
class Animation : public Component {
public:
    float play(std::string_view clip) { return crossFade(clip, 0); }  // from its beginning
    float play(std::size_t place) { return play(nameAt(place)); }     // in the template's order
    float play() { return play(defaultClip()); }
    // Starts a clip and blends over to it from the present pose.
    float crossFade(std::string_view clip, Seconds over = 0.15);
    // Starts a clip as soon as all clips before it are over.
    float queue(std::string_view clip) { return queueCrossFade(clip, 0); }
    float queueCrossFade(std::string_view clip, Seconds over = 0.15);
    void stop();                          // leaves the pose as it is
    void rewind();                        // stops, and shows the first pose of the last clip
    void showEnd(std::string_view clip);  // shows the clip's last pose at once
    void goOnAs(const Animation& other);  // if both play the same clip: goes on from where `other` is

    // These functions work on a template, too.
    [[nodiscard]] Asset<AnimationClip> clip(std::string_view name) const;
    [[nodiscard]] bool has(std::string_view clip) const { return find(clip) != nullptr; }
    [[nodiscard]] float length(std::string_view clip) const;
    [[nodiscard]] float length(std::size_t place) const { return length(nameAt(place)); }
    [[nodiscard]] std::size_t count() const { return m_clips.size(); }
    [[nodiscard]] std::string_view nameAt(std::size_t place) const;  // empty beyond the last
    [[nodiscard]] std::string_view defaultClip() const { return m_default.empty() ? nameAt(0) : m_default; }

    [[nodiscard]] bool playing() const { return m_playing; }
    [[nodiscard]] bool playing(std::string_view clip) const { return m_playing && m_current == clip; }
    [[nodiscard]] float speed(std::string_view clip) const;
    void setSpeed(std::string_view clip, float speed);   // also for a clip that is playing
    void setWrap(std::string_view clip, ClipWrap wrap);  // a clip that is playing first ends its round
    void setAutoplay(bool autoplay) { m_autoplay = autoplay; }

    void add(std::string name, Asset<AnimationClip> clip);  // or replaces the one with this name
    void removeAll();

    // Lists what is wrong in the clips: tracks and calls whose object or member doesn't exist. Playing leaves
    // these out.
    [[nodiscard]] std::vector<std::string> looseEnds() const;

    static constexpr auto record() {
        return fields(field(&Animation::m_clips, "clips"), field(&Animation::m_default, "default"),
            field(&Animation::m_autoplay, "autoplay"));
    }
    static constexpr auto methods() {
        return std::tuple{method("Play", &Animation::playNamed), method("Stop", &Animation::stop)};
    }

protected:
    void enable() override;
    void disable() override { stop(); }
    void frame() override;

private:
    struct Moved {
        Channel channel;
        std::size_t track;
        glm::vec4 from;  // the value at which a fade begins
    };
    struct Waiting {
        std::string clip;
        Seconds fade;
    };
    [[nodiscard]] const HeldClip* find(std::string_view clip) const;
    void playNamed(std::string_view clip) { play(clip.empty() ? defaultClip() : clip); }
    void begin(const HeldClip& held, std::string_view name, Seconds fade);
    void pose() const;  // the pose at `m_time`
    void pose(float time) const;
    std::optional<Seconds> advance(Seconds frame);
    void callMarks(const AnimationClip& clip, float from, float to, bool withEnd);

    FileMap<std::string, HeldClip> m_clips;
    std::string m_default;   // empty: the first clip
    bool m_autoplay = true;  // plays the default clip whenever the object is switched on

    std::string m_current;  // the clip that plays, or the last one
    Asset<AnimationClip> m_clip;
    std::vector<Moved> m_moved;  // what the clip moves
    std::vector<Waiting> m_waiting;
    Seconds m_time = 0;  // since the beginning of this round
    Seconds m_fade = 0, m_faded = 0;
    std::int64_t m_begunIn = 0;  // number of the frame in which the clip began
    unsigned m_run = 0;          // changes whenever a clip is started or stopped
    bool m_playing = false;
};

void addClipComponents(ComponentTypes& types);
