#include "widgets/Flights.h"

#include "platform/AudioSource.h"
#include "scene/Motion.h"
#include "ui/Image.h"
#include "widgets/LTAnimation.h"

#include <glm/gtc/quaternion.hpp>

namespace {

// How long the parts of flights take. Coins fly over two curves. Stars that fly to a button wait, turn into a
// solid thing, and fly the rest of the way.
constexpr float dayComplitedCoin_flyTimePart1 = 0.8f, dayComplitedCoin_flyTimePart2 = 0.8f;
constexpr float doItStar_flyDelay = 0.5f, doItStar_flyTimePart1 = 0.5f, doItStar_flyTimePart2 = 0.6f;

constexpr float nearlyNothing = 0.0001f;

float elapsed(const Component& component) { return static_cast<float>(component.scene().clock().frame()); }

glm::vec3 placeOf(const Ref<SceneObject>& anchor, const glm::vec3& otherwise) {
    return anchor ? anchor->position() : otherwise;
}

std::function<void()> bounce(const SceneObject* target) {
    return [partner = Ref<UI_Bounce>(target ? target->get<UI_Bounce>() : nullptr)] {
        if (partner) partner->Bounce();
    };
}

std::function<void()> hide(const Ref<SceneObject>& object) {
    return [object] {
        if (object) object->setActive(false);
    };
}

std::vector<glm::vec3> joined(std::vector<glm::vec3> legs, const std::vector<glm::vec3>& more) {
    legs.insert(legs.end(), more.begin(), more.end());
    return legs;
}

}  // namespace

// ---- What they do besides flying ----------------------------------------------------------------

void UI_Bounce::Bounce() {
    Tweens& tweens = scene().tweens();
    if (auto* arrival = object().get<AudioSource>()) arrival->Play();
    tweens.cancel(m_up);
    tweens.cancel(m_down);
    const Seconds half = bounceTime / 2;
    m_up = scaleTo(object(), glm::vec3(bounceScaleUp), {.over = half, .ease = Ease::outSine});
    m_down = scaleTo(object(), glm::vec3(1), {.over = half, .after = half, .ease = Ease::outSine});
    if (!thisParticleSystem || std::exchange(m_particlesStarted, true)) return;
    thisParticleSystem->setActive(true);
    tweens.call(killParticlesAfter, hide(thisParticleSystem), this);
}

void FlightArrival::Arrive() {
    if (auto* picture = object().get<Image>()) picture->setVisible(false);
    const auto* way = object().get<LTAnimation>();
    if (!way || !way->target) return;
    if (auto* partner = way->target->getAbove<UI_Bounce>()) partner->Bounce();
}

void FrameAnimation::ChangeAlpha(float alpha) {
    for (const Ref<Image>& each : m_frame)
        if (each) each->setColour(each->colour().withAlpha(alpha));
}
void FrameAnimation::show(bool shown) {
    if (m_frame[m_curframe]) m_frame[m_curframe]->setVisible(shown);
}
void FrameAnimation::start() {
    for (const Ref<Image>& each : m_frame)
        if (each) each->setVisible(false);
}
void FrameAnimation::frame() {
    m_timer += elapsed(*this);
    if (m_timer < frameTime || m_frame.empty()) return;
    m_timer = 0;
    show(false);
    m_curframe = (m_curframe + 1) % m_frame.size();
    show(true);
}

void Spin::turn(SceneObject& object, float time) {
    speed += time * gain;
    const glm::quat by = glm::angleAxis(glm::radians(-time * speed), glm::normalize(axis));
    object.setLocalRotation(object.localRotation() * by);
}
void StarAnimation::frame() {
    if (starTransform) m_spin.turn(*starTransform, elapsed(*this));
}

// ---- The way ------------------------------------------------------------------------------------

// The two curves of a flight. A curve without anchors is straight. If there is no middle point, the second
// curve also begins where the object is.
CurvedFlight::Points CurvedFlight::legA() const {
    const glm::vec3 from = object().position(), to = placeOf(flyCurve_MidPoint, from);
    return {from, placeOf(flyCurve_Anchor_1, from), placeOf(flyCurve_Anchor_2, to), to};
}
CurvedFlight::Points CurvedFlight::legB(const glm::vec3& target) const {
    const glm::vec3 from = placeOf(flyCurve_MidPoint, object().position());
    return {from, placeOf(flyCurve_Anchor_3, from), placeOf(flyCurve_Anchor_4, target), target};
}

// ---- Coins --------------------------------------------------------------------------------------

UI_TwoStepFlyToTarget::Plan UI_TwoStepFlyToTarget::plan() const {
    return {.first = dayComplitedCoin_flyTimePart1, .second = dayComplitedCoin_flyTimePart2};
}
UI_TwoStepFlyToTarget::Plan UI_CoinFlyToTarget::plan() const {
    return {.first = dayComplitedCoin_flyTimePart1,
        .second = dayComplitedCoin_flyTimePart2,
        .fadesOn = 0.2f,
        .joins = true};
}

void UI_TwoStepFlyToTarget::start() {
    scene().tweens().call(
        delayTime,
        [this] {
            if (flyToTarget || flyToTarget_findByName) fly();
        },
        this);
}

// If the target isn't found by its name, the flight goes to the middle of the world, without the first curve.
void UI_TwoStepFlyToTarget::fly() {
    const Plan plan = this->plan();
    SceneObject* const target = flyToTarget_findByName ? scene().find(flyToTargetName) : flyToTarget.get();
    const Points first = legA(), second = legB(target ? target->position() : glm::vec3(0));
    const std::function<void()> arrival = bounce(target_bounce ? flyToTarget.get() : nullptr);
    const float whole = plan.first + plan.second;
    if (plan.joins && target) object().setParent(target);
    if (target && plan.oneSweep)
        moveAlongLegs(
            object(), joined(first, second), {.over = whole, .ease = Ease::inExpo, .onEnd = arrival});
    else if (target)
        moveAlongLegs(object(), first, {.over = plan.first, .ease = Ease::outSine});
    if (!plan.oneSweep)
        moveAlongLegs(object(), second,
            {.over = plan.second, .after = plan.first, .ease = Ease::inExpo, .onEnd = arrival});
    if (plan.joins) scaleTo(object(), glm::vec3(1), {.over = whole, .ease = Ease::outCubic});
    scene().tweens().start({.from = 1,
                               .to = 0,
                               .over = plan.second + plan.fadesOn,
                               .after = plan.first,
                               .ease = Ease::inExpo,
                               .onUpdate = [this](float alpha) { fade(alpha); },
                               .onEnd = [this] { object().destroy(); }},
        this);
}

void UI_TwoStepFlyToTarget::fade(float alpha) {
    if (auto* frames = object().get<FrameAnimation>())
        frames->ChangeAlpha(alpha);
    else if (auto* image = object().get<Image>())
        image->setColour(image->colour().withAlpha(alpha));
}

// ---- Stars --------------------------------------------------------------------------------------

void UI_StarFlyToTarget::start() {
    object().setLocalScale(glm::vec3(nearlyNothing));
    scaleTo(
        object(), glm::vec3(1), {.over = start_growTime, .after = start_delayTime, .ease = Ease::outElastic});
}

void UI_StarFlyToTarget::frame() {
    if (m_initFly && starTransform) m_spin.turn(*starTransform, elapsed(*this));
    if (m_initFly || !readyToFly) return;
    m_flyTimer += elapsed(*this);
    if (m_flyTimer >= fly_delayTime) beginFlight();
}

void UI_StarFlyToTarget::beginFlight() {
    m_initFly = true;
    if (!flyToTarget) return;
    if (auto* own = object().get<Image>()) own->setVisible(false);
    const Motion last{.over = flyTime_part2, .after = flyTime_part1, .ease = Ease::inExpo};
    Motion arriving = last, turning = last;
    arriving.onEnd = bounce(flyToTarget.get());
    turning.onEnd = hide(starTransform);
    moveAlongLegs(object(), legA(), {.over = flyTime_part1, .ease = Ease::outSine});
    moveAlongLegs(object(), legB(flyToTarget->position()), arriving);
    scaleTo(object(), glm::vec3(1.5f), {.over = flyTime_part1, .ease = Ease::outSine});
    scaleTo(object(), glm::vec3(0.4f), last);
    turnTo(object(), {0, 0, 550}, turning);
}

void UI_StarFlyToButton::start() { hide(thisParticleSystem)(); }

void UI_StarFlyToButton::frame() {
    start_delayTime -= elapsed(*this);
    if (m_initFly && starTransform) m_spin.turn(*starTransform, elapsed(*this));
    if (m_initFly || !readyToFly || start_delayTime > 0) return;
    if (thisParticleSystem) thisParticleSystem->setActive(true);
    m_flyTimer += elapsed(*this);
    if (m_flyTimer >= doItStar_flyDelay) beginFlight();
}

void UI_StarFlyToButton::beginFlight() {
    m_initFly = true;
    if (!flyToTarget) return;
    constexpr float first = doItStar_flyTimePart1, second = doItStar_flyTimePart2;
    const glm::vec3 target = flyToTarget->position();
    const glm::vec3 middle = placeOf(flyCurve_MidPoint2, target);
    const Points last{middle, placeOf(flyCurve_Anchor_5, middle), placeOf(flyCurve_Anchor_6, target), target};
    moveAlongLegs(object(), joined(joined(legA(), legB(middle)), last),
        {.over = first + second, .ease = Ease::inExpo, .onEnd = [self = Ref(*this), target] {
             if (self) self->arrive(target);
         }});
    scaleTo(object(), glm::vec3(0.6f), {.over = first, .ease = Ease::outSine});
    scaleTo(object(), glm::vec3(0.25f),
        {.over = second, .after = first, .ease = Ease::inExpo, .onEnd = hide(starTransform)});
    if (!starTransform) return;
    turnTo(*starTransform, {0, 510, 0}, {.over = second, .after = first, .ease = Ease::inExpo});
    if (const Ref<Renderer> star = starTransform->get<Renderer>())
        scene().tweens().start({.over = first,
                                   .ease = Ease::inExpo,
                                   .onUpdate =
                                       [star](float part) {
                                           if (star) star->values().set("_2Dto3D", part);
                                       }},
            this);
}

void UI_StarFlyToButton::arrive(const glm::vec3& where) {
    if (!flyToTarget) return;
    if (buttonHitParticleSystem)
        scene().instantiate(*buttonHitParticleSystem, flyToTarget.get()).setPosition(where);
    bounce(flyToTarget->parent())();
}
