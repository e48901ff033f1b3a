#pragma once

#include "scene/ComponentType.h"
#include "scene/Template.h"

#include <glm/vec3.hpp>

class Image;

// Rewards that fly from where they are shown to a counter or a button, which bounces when they arrive.

// Lets its object grow for a moment, with the sound that lies on it. The sparks around it appear the first
// time only.
class UI_Bounce : public Component {
public:
    float bounceTime = 0.1f;
    float bounceScaleUp = 1.5f;
    Ref<SceneObject> thisParticleSystem;
    float killParticlesAfter = 1.5f;

    void Bounce();

    RECORD(UI_Bounce, bounceTime, bounceScaleUp, thisParticleSystem, killParticlesAfter)
    static constexpr auto methods() { return std::tuple{method("Bounce", &UI_Bounce::Bounce)}; }

private:
    int m_up = -1, m_down = -1;  // numbers of its two motions
    bool m_particlesStarted = false;
};

// For an object that an LTAnimation brings to a target. On arrival the object is hidden, and the target
// bounces. If the target has no UI_Bounce, the nearest object above it that has one bounces.
class FlightArrival : public Component {
public:
    void Arrive();
    static constexpr auto methods() { return std::tuple{method("Arrive", &FlightArrival::Arrive)}; }
};

// Shows one picture after the other.
class FrameAnimation : public Component {
public:
    void ChangeAlpha(float alpha);
    static constexpr auto record() {
        return fields(
            field(&FrameAnimation::m_frame, "frame"), field(&FrameAnimation::frameTime, "frameTime"));
    }

protected:
    void start() override;
    void frame() override;

private:
    void show(bool shown);
    std::vector<Ref<Image>> m_frame;
    float frameTime = 0.05f;
    std::size_t m_curframe = 0;
    float m_timer = 0;
};

// Turns an object ever faster.
struct Spin {
    glm::vec3 axis{0, 0, 1};  // in the object's own directions
    float gain = 0;           // degrees a second, each second
    float speed = 0;
    void turn(SceneObject& object, float time);
};
class StarAnimation : public Component {
public:
    RECORD(StarAnimation, starTransform)

protected:
    void frame() override;

private:
    Ref<SceneObject> starTransform;
    Spin m_spin{.axis = {0.5f, 0, 1}, .gain = 200};
};

// The way of a flight: two curves that meet in a middle point, each bent by two anchors. Places are
// read when the flight begins.
class CurvedFlight : public Component {
public:
    Ref<SceneObject> flyToTarget;

    RECORD(CurvedFlight, flyCurve_Anchor_1, flyCurve_Anchor_2, flyCurve_MidPoint, flyCurve_Anchor_3,
        flyCurve_Anchor_4, flyToTarget)

protected:
    using Points = std::vector<glm::vec3>;
    [[nodiscard]] Points legA() const;
    [[nodiscard]] Points legB(const glm::vec3& target) const;

    Ref<SceneObject> flyCurve_Anchor_1, flyCurve_Anchor_2, flyCurve_MidPoint, flyCurve_Anchor_3,
        flyCurve_Anchor_4;
};

// Flies as soon as it appears, fades on the second curve, and is then destroyed. Without a target it stays.
class UI_TwoStepFlyToTarget : public CurvedFlight {
public:
    bool flyToTarget_findByName = false;  // looks for `flyToTargetName` in the whole world
    std::string flyToTargetName;
    bool target_bounce = true;
    float delayTime = 0.1f;

    static constexpr auto record() {
        using T = UI_TwoStepFlyToTarget;
        return fields(fieldsOf<CurvedFlight>(), field(&T::flyToTarget_findByName, "flyToTarget_findByName"),
            field(&T::flyToTargetName, "flyToTargetName"), field(&T::target_bounce, "target_bounce"),
            field(&T::delayTime, "delayTime"));
    }

protected:
    void start() override;

    struct Plan {
        float first, second;    // how long each of the two curves takes, in seconds
        float fadesOn = 0;      // how long it goes on fading after the arrival
        bool joins = false;     // flies along with a moving target, and grows to its own size
        bool oneSweep = false;  // doesn't stop in the middle
    };
    [[nodiscard]] virtual Plan plan() const;

private:
    void fly();
    void fade(float alpha);
};
class UI_TwoStepFlyToTarget2 : public UI_TwoStepFlyToTarget {
public:
    float timeToTarget = 1.6f;
    bool noPauseFly = false;
    static constexpr auto record() {
        return fields(fieldsOf<UI_TwoStepFlyToTarget>(),
            field(&UI_TwoStepFlyToTarget2::timeToTarget, "timeToTarget"),
            field(&UI_TwoStepFlyToTarget2::noPauseFly, "noPauseFly"));
    }

protected:
    [[nodiscard]] Plan plan() const override {
        return {.first = timeToTarget / 2, .second = timeToTarget / 2, .oneSweep = noPauseFly};
    }
};
class UI_CoinFlyToTarget : public UI_TwoStepFlyToTarget {
protected:
    [[nodiscard]] Plan plan() const override;
};

// A star that grows, waits until it is sent, and flies spinning.
class UI_StarFlyToTarget : public CurvedFlight {
public:
    bool readyToFly = false;
    void Fly() { readyToFly = true; }

    static constexpr auto record() {
        using T = UI_StarFlyToTarget;
        return fields(fieldsOf<CurvedFlight>(), field(&T::starTransform, "starTransform"),
            field(&T::start_delayTime, "start_delayTime"), field(&T::start_growTime, "start_growTime"),
            field(&T::readyToFly, "readyToFly"), field(&T::fly_delayTime, "fly_delayTime"),
            field(&T::flyTime_part1, "flyTime_part1"), field(&T::flyTime_part2, "flyTime_part2"));
    }
    static constexpr auto methods() { return std::tuple{method("Fly", &UI_StarFlyToTarget::Fly)}; }

protected:
    void start() override;
    void frame() override;

private:
    void beginFlight();
    Ref<SceneObject> starTransform;  // the visible part
    float start_delayTime = 0.5f, start_growTime = 0.5f;
    float fly_delayTime = 0.5f, flyTime_part1 = 1, flyTime_part2 = 0.8f;
    float m_flyTimer = 0;
    bool m_initFly = false;
    Spin m_spin{.axis = {0.5f, 0, 1}, .gain = 200};
};

// Like UI_StarFlyToTarget, but to a button and over one more curve. On its way it turns from a picture into a
// solid thing.
class UI_StarFlyToButton : public CurvedFlight {
public:
    bool readyToFly = false;
    void Fly() { readyToFly = true; }

    static constexpr auto record() {
        using T = UI_StarFlyToButton;
        return fields(fieldsOf<CurvedFlight>(), field(&T::starTransform, "starTransform"),
            field(&T::start_delayTime, "start_delayTime"), field(&T::readyToFly, "readyToFly"),
            field(&T::flyCurve_MidPoint2, "flyCurve_MidPoint2"),
            field(&T::flyCurve_Anchor_5, "flyCurve_Anchor_5"),
            field(&T::flyCurve_Anchor_6, "flyCurve_Anchor_6"),
            field(&T::thisParticleSystem, "thisParticleSystem"),
            field(&T::buttonHitParticleSystem, "buttonHitParticleSystem"));
    }
    static constexpr auto methods() { return std::tuple{method("Fly", &UI_StarFlyToButton::Fly)}; }

protected:
    void start() override;
    void frame() override;

private:
    void beginFlight();
    void arrive(const glm::vec3& where);
    Ref<SceneObject> starTransform, flyCurve_MidPoint2, flyCurve_Anchor_5, flyCurve_Anchor_6,
        thisParticleSystem;
    Asset<Template> buttonHitParticleSystem;
    float start_delayTime = 0.5f;
    float m_flyTimer = 0;
    bool m_initFly = false;
    Spin m_spin{.axis = {0.5f, 0, 10}, .gain = 400};
};
