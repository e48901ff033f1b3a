#pragma once

#include "base/Event.h"
#include "data/NamedEnum.h"
#include "scene/Motion.h"
#include "ui/Control.h"

#include <glm/mat4x4.hpp>

#define LT_ANIMATION_TYPES(value)                                                                            \
    value(Move, 0) value(Scale, 1) value(Rotate, 2) value(Fade, 3) value(Color, 4) value(Size, 5)            \
        value(MoveCurve, 6)
NAMED_ENUM(LTAnimationType, int, LT_ANIMATION_TYPES)

// Bits of LTAnimation::Flag. Templates name only the flags that differ from the default: {"relative": false,
// "useTarget": true}.
struct LTFlags {
    std::uint32_t bits;
    operator std::uint32_t() const { return bits; }
};
void readValue(const RecordReader& reader, const Json& json, LTFlags& value);

// One motion (a tween) that a template gives its object: what moves, where to, how long. It plays by itself
// when the object starts, or when code asks for it by its id; several may lie on one object.
class LTAnimation : public Component {
public:
    enum Flag : std::uint32_t {
        loopClamp = 1,  // each loop begins at the start again; without it, the motion goes back and forth
        playFrom = 2,   // jumps to the end and comes back
        autoPlay = 4,
        relative = 8,  // `value` is added to the initial value
        uniform = 16,
        useTarget = 32,
        useNamedTarget = 64,
        haveOnStart = 1024,
        haveOnComplete = 2048,
    };
    static constexpr int UNKNOWN_ID = noTween;

    std::string id;
    LTAnimationType animationType = LTAnimationType::Move;
    Ease easeType = Ease::linear;
    glm::vec4 value{0, 0, 0, 0};  // place, scale, angles, colour or size; of a fade only w counts
    Ref<SceneObject> target;
    std::string targetName;
    float delay = 0, duration = 1;
    int loops = 1;  // negative: for ever
    Event<> onStart, onComplete;
    LTFlags flags{autoPlay | relative | uniform};
    glm::vec4 initialValue{0, 0, 0, 0};
    std::vector<glm::vec3> path;  // curves of four points; (0, 0, 0) is the start, (0, 0, 1) the destination
    bool localRotate = true;
    bool createDelayed = false;
    // Gives the destination when the named target is missing.
    std::function<glm::vec3(bool)> ObjectMissingFunc;

    [[nodiscard]] bool has(Flag flag) const { return (flags & flag) != 0; }
    void set(Flag flag, bool on) { flags.bits = on ? flags | flag : flags & ~flag; }

    void play();
    void PlayWithDelay(float seconds);
    void rewind();  // stops, and returns to the initial value

    // LTPlay, LTPlayById and LTRewind act on all of the object's animations. An id may hold "*" for any run
    // of characters.
    void LTPlay();
    void LTPlayById(std::string_view id);
    void LTRewind();

    [[nodiscard]] glm::vec3 L2W(const glm::vec3& pathPoint);
    [[nodiscard]] glm::vec3 W2L(const glm::vec3& world);
    [[nodiscard]] int tweenUniqueId() const { return m_tweenUniqueId; }

    static constexpr auto record() {
        return fields(field(&LTAnimation::id, "id"), field(&LTAnimation::animationType, "animationType"),
            field(&LTAnimation::easeType, "easeType"), field(&LTAnimation::value, "value"),
            field(&LTAnimation::target, "target"), field(&LTAnimation::targetName, "targetName"),
            field(&LTAnimation::delay, "delay"), field(&LTAnimation::duration, "duration"),
            field(&LTAnimation::loops, "loops"), field(&LTAnimation::flags, "flags"),
            field(&LTAnimation::path, "path"), field(&LTAnimation::localRotate, "localRotate"),
            field(&LTAnimation::createDelayed, "createDelayed"), field(&LTAnimation::m_boundStart, "onStart"),
            field(&LTAnimation::m_boundComplete, "onComplete"));
    }
    static constexpr auto methods() {
        return std::tuple{method("play", &LTAnimation::play), method("rewind", &LTAnimation::rewind),
            method("LTPlay", &LTAnimation::LTPlay), method("LTPlayById", &LTAnimation::LTPlayById),
            method("LTRewind", &LTAnimation::LTRewind)};
    }

protected:
    void wake() override;
    void start() override;
    void destroy() override;

private:
    struct PathHelpers {
        glm::mat4 l2w{1}, w2l{1};
        glm::vec3 src{0, 0, 0}, dst{0, 0, 0};
        bool made = false;
    };
    [[nodiscard]] glm::vec4 read() const;
    void write(const glm::vec4& to);
    [[nodiscard]] glm::vec4 endValue() const;
    [[nodiscard]] TweenId createTween(const glm::vec4& to, Motion motion, std::vector<glm::vec3> legs);
    [[nodiscard]] std::vector<Ref<LTAnimation>> entries() const;  // all animations of the object
    [[nodiscard]] glm::vec3 pathEnd() const;
    void refreshPath();
    [[nodiscard]] std::vector<glm::vec3> FitBezier();

    BoundCalls m_boundStart, m_boundComplete;
    PathHelpers m_pathHelpers;
    TweenId m_tweenUniqueId = UNKNOWN_ID;
    TweenId m_delayedStart = UNKNOWN_ID;
};
