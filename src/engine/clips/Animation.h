#pragma once

#include "clips/AnimationClip.h"
#include "scene/SceneObject.h"

// Plays clips on its object and those below it, by name. What a clip has posed stays when it is over.
//
// Every call that starts a clip gives its length in seconds, 0 when there is no such clip, which then changes nothing.
class Animation : public Component {
public:
    float play(std::string_view clip);  // from its beginning; the others stop
    float play(std::size_t place);      // in the template's order
    float play() { return play(default_); }
    float queue(std::string_view clip);                           // when all that plays is over
    float crossFade(std::string_view clip, Seconds over = 0.15);  // takes the others' place bit by bit
    float queueCrossFade(std::string_view clip, Seconds over = 0.15);
    void stop();                          // where it is
    void rewind();                        // to the first pose of what played last, and stops
    void showEnd(std::string_view clip);  // its last pose, at once

    [[nodiscard]] bool has(std::string_view clip) const { return find(clip) != nullptr; }
    [[nodiscard]] float length(std::string_view clip) const;
    [[nodiscard]] bool playing() const { return !running_.empty(); }
    [[nodiscard]] bool playing(std::string_view clip) const;
    [[nodiscard]] const std::string& defaultClip() const { return default_; }
    [[nodiscard]] std::size_t count() const { return clips_.size(); }

    void add(std::string name, Asset<AnimationClip> clip);
    void removeAll();
    void setSpeed(float speed) { speed_ = speed; }
    void setWrap(std::string_view clip, ClipWrap wrap);  // of the one that plays

    static constexpr auto record() {
        return fields(field(&Animation::clips_, "clips"), field(&Animation::default_, "default"),
            field(&Animation::autoplay_, "autoplay"), field(&Animation::speed_, "speed"));
    }
    static constexpr auto methods() {
        return std::tuple{
            method("Play", static_cast<void (Animation::*)(std::string_view)>(&Animation::playNamed)),
            method("Stop", &Animation::stop)};
    }

protected:
    void start() override;
    void frame() override;

private:
    struct Running {
        std::string name;
        Asset<AnimationClip> clip;
        ClipWrap wrap;
        float time = 0;
        Seconds fade = 0;  // how long it takes to reach full strength
        Seconds age = 0;
        std::vector<Ref<SceneObject>> nodes;  // of its tracks
    };
    struct Waiting {
        std::string name;
        Seconds fade;
    };
    void playNamed(std::string_view clip) { play(clip.empty() ? std::string_view(default_) : clip); }
    [[nodiscard]] const Asset<AnimationClip>* find(std::string_view clip) const;
    float begin(std::string_view name, Seconds fade);
    bool advance(Running& running, float step);  // false when it is over
    static void pose(const Running& running, float time, float strength);
    void callMarks(const Running& running, float from, float to) const;

    FileMap<std::string, Asset<AnimationClip>> clips_;
    std::string default_;
    bool autoplay_ = true;
    float speed_ = 1;
    std::vector<Running> running_;
    std::vector<Waiting> waiting_;
};

void addClipComponents(ComponentTypes& types);
