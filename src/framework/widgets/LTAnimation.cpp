#include "widgets/LTAnimation.h"

#include "base/Log.h"
#include "scene/Motion.h"
#include "ui/CanvasGroup.h"
#include "ui/Text.h"

namespace {

constexpr struct {
    std::string_view name;
    LTAnimation::Flag flag;
} flagNames[] = {
    {"loopClamp", LTAnimation::loopClamp},
    {"playFrom", LTAnimation::playFrom},
    {"autoPlay", LTAnimation::autoPlay},
    {"relative", LTAnimation::relative},
    {"uniform", LTAnimation::uniform},
    {"useTarget", LTAnimation::useTarget},
    {"useNamedTarget", LTAnimation::useNamedTarget},
    {"haveOnStart", LTAnimation::haveOnStart},
    {"haveOnComplete", LTAnimation::haveOnComplete},
};

glm::vec3 anchored(const SceneObject& object) {
    return {object.anchoredPosition(), object.localPosition().z};
}

void setAnchored(SceneObject& object, const glm::vec3& at) {
    object.setLocalPosition({object.localPosition().x, object.localPosition().y, at.z});
    if (object.isRectangle())
        object.setAnchoredPosition(at);
    else
        object.setLocalPosition(at);
}

Graphic* graphicOf(const SceneObject& object) {
    Graphic* const text = object.get<Text>();
    return text ? text : object.get<Graphic>();
}

Colour colourFrom(const glm::vec4& v) { return {v.x, v.y, v.z, v.w}; }

// Whether the whole text fits the pattern, in which "*" stands for any run of characters.
bool matches(std::string_view pattern, std::string_view text) {
    const std::size_t star = pattern.find('*');
    if (star == pattern.npos) return pattern == text;
    if (text.substr(0, star) != pattern.substr(0, star)) return false;
    pattern.remove_prefix(star + 1);
    for (text.remove_prefix(star);; text.remove_prefix(1)) {
        if (matches(pattern, text)) return true;
        if (text.empty()) return false;
    }
}

}  // namespace

void readValue(const RecordReader& reader, const Json& json, LTFlags& value) {
    if (!json.is_object()) return reader.read(json, value.bits);
    for (const auto& [name, on] : json.items()) {
        const auto known = std::ranges::find(flagNames, name, [](const auto& row) { return row.name; });
        if (known == std::end(flagNames)) reader.fail("has the unknown flag '" + name + "'");
        bool set = false;
        reader.at(name).read(on, set);
        value.bits = set ? value.bits | known->flag : value.bits & ~std::uint32_t{known->flag};
    }
}

void LTAnimation::wake() { initialValue = read(); }

void LTAnimation::start() {
    if (delay == 0 || !has(autoPlay)) createDelayed = false;
    if (!has(autoPlay)) return;
    if (!createDelayed) return play();
    m_delayedStart = scene().tweens().call(
        delay,
        [this] {
            m_delayedStart = UNKNOWN_ID;
            delay = 0;
            play();
        },
        this);
}

void LTAnimation::destroy() { scene().tweens().cancel(m_delayedStart); }

void LTAnimation::PlayWithDelay(float seconds) {
    scene().tweens().call(
        seconds, [this] { play(); }, this);
}

void LTAnimation::rewind() {
    scene().tweens().cancel(m_tweenUniqueId);
    m_tweenUniqueId = UNKNOWN_ID;
    write(initialValue);
}

void LTAnimation::LTPlay() { LTPlayById("*"); }

void LTAnimation::LTPlayById(std::string_view wanted) {
    for (const Ref<LTAnimation>& each : entries())
        if (each && matches(wanted, each->id)) each->play();
}

void LTAnimation::LTRewind() {
    for (const Ref<LTAnimation>& each : entries())
        if (each) each->rewind();
}

std::vector<Ref<LTAnimation>> LTAnimation::entries() const {
    std::vector<Ref<LTAnimation>> result;
    for (const auto& component : object().components())
        if (auto* entry = componentAs<LTAnimation>(*component)) result.emplace_back(entry);
    return result;
}

glm::vec4 LTAnimation::read() const {
    const SceneObject& own = object();
    switch (animationType) {
    case LTAnimationType::Move: return {anchored(own), 0};
    case LTAnimationType::Scale: return {own.localScale(), 0};
    case LTAnimationType::Rotate: return {localRotate ? own.localAngles() : own.angles(), 0};
    case LTAnimationType::Fade:
    case LTAnimationType::Color: {
        const Graphic* graphic = graphicOf(own);
        const bool fades = animationType == LTAnimationType::Fade;
        if (!graphic) return fades ? glm::vec4(1, 0, 0, 0) : glm::vec4(1, 1, 1, 1);
        const Colour& colour = graphic->colour();
        return fades ? glm::vec4(0, 0, 0, colour.a) : glm::vec4(colour.r, colour.g, colour.b, colour.a);
    }
    case LTAnimationType::Size: return {own.size(), 0, 0};
    case LTAnimationType::MoveCurve: return {own.position(), 0};
    }
    logWarning("LTAnimation.getValue: '{}' animation type not handled", static_cast<int>(animationType));
    return {0, 0, 0, 0};
}

void LTAnimation::write(const glm::vec4& to) {
    SceneObject& own = object();
    Graphic* const graphic = graphicOf(own);
    switch (animationType) {
    case LTAnimationType::Move: return setAnchored(own, to);
    case LTAnimationType::Scale: return own.setLocalScale(to);
    case LTAnimationType::Rotate: return localRotate ? own.setLocalAngles(to) : own.setAngles(to);
    case LTAnimationType::Fade:
        if (graphic) graphic->setColour(graphic->colour().withAlpha(to.w));
        return;
    case LTAnimationType::Color:
        if (graphic) graphic->setColour(colourFrom(to));
        return;
    case LTAnimationType::Size: return own.setSize(to);
    case LTAnimationType::MoveCurve: return own.setPosition(to);
    }
    logWarning("LTAnimation.setValue: '{}' animation type not handled", static_cast<int>(animationType));
}

glm::vec4 LTAnimation::endValue() const {
    glm::vec4 end = value;
    if (has(useTarget)) {
        if (target && target->isRectangle())
            end = {anchored(*target), 0};
        else
            logWarning("Target not set for LTAnimation for object '{}'", object().name());
    }
    if (has(useNamedTarget)) {
        const SceneObject* named = targetName.empty() ? nullptr : scene().find(targetName);
        if (named && named->isRectangle())
            end = {anchored(*named), 0};
        else if (!named && ObjectMissingFunc)
            end = {ObjectMissingFunc(true), 0};
        else if (!named)
            logWarning("LTAnimaton: Object '{}' not found", targetName);
    }
    return has(relative) ? end + initialValue : end;
}

void LTAnimation::play() {
    scene().tweens().cancel(std::exchange(m_tweenUniqueId, UNKNOWN_ID));
    const glm::vec4 end = endValue();
    // The way begins where the object is now, so it is measured before the object jumps to the end.
    std::vector<glm::vec3> legs =
        animationType == LTAnimationType::MoveCurve ? FitBezier() : std::vector<glm::vec3>();
    if (has(playFrom)) write(end);
    const glm::vec4 to = has(playFrom) ? initialValue : end;

    Motion motion{.over = duration, .after = std::max(delay, 0.f), .ease = easeType};
    if (loops != 1) {
        motion.loops = loops < 0 ? forever : loops;
        motion.pingPong = !has(loopClamp);
    }
    const Ref<LTAnimation> self = this;
    const auto raise = [self](Event<> LTAnimation::*event, BoundCalls LTAnimation::*bound) {
        return [self, event, bound] {
            if (self) callAll((*self).*bound);
            if (self) ((*self).*event)();
        };
    };
    if (has(haveOnStart)) motion.onStart = raise(&LTAnimation::onStart, &LTAnimation::m_boundStart);
    if (has(haveOnComplete)) motion.onEnd = raise(&LTAnimation::onComplete, &LTAnimation::m_boundComplete);
    m_tweenUniqueId = createTween(to, std::move(motion), std::move(legs));
}

TweenId LTAnimation::createTween(const glm::vec4& to, Motion motion, std::vector<glm::vec3> legs) {
    SceneObject& own = object();
    switch (animationType) {
    case LTAnimationType::Move:
        return own.isRectangle() ? moveAnchoredTo(own, to, std::move(motion))
                                 : moveLocalTo(own, to, std::move(motion));
    case LTAnimationType::Scale: return scaleTo(own, to, std::move(motion));
    case LTAnimationType::Rotate:
        return localRotate ? turnTo(own, to, std::move(motion)) : turnWorldTo(own, to, std::move(motion));
    case LTAnimationType::Fade:
        if (const Ref<CanvasGroup> group = own.get<CanvasGroup>())
            return animate<float>(
                own, std::move(motion), to.w, [group] { return group ? group->alpha : 0; },
                [group](float alpha) {
                    if (group) group->alpha = alpha;
                });
        [[fallthrough]];
    case LTAnimationType::Color: {
        const Ref<Graphic> graphic = graphicOf(own);
        if (!graphic) return UNKNOWN_ID;
        const bool fades = animationType == LTAnimationType::Fade;
        return animate<glm::vec4>(
            own, std::move(motion), to,
            [self = Ref<LTAnimation>(this)] { return self ? self->read() : glm::vec4(0); },
            [graphic, fades](const glm::vec4& now) {
                if (graphic) graphic->setColour(fades ? graphic->colour().withAlpha(now.w) : colourFrom(now));
            });
    }
    case LTAnimationType::Size: return resizeTo(own, to, std::move(motion));
    case LTAnimationType::MoveCurve:
        return legs.empty() ? UNKNOWN_ID : moveAlongLegs(own, std::move(legs), std::move(motion));
    }
    logWarning("LTAnimation.createTween: '{}' animation type not handled", static_cast<int>(animationType));
    return UNKNOWN_ID;
}

glm::vec3 LTAnimation::pathEnd() const {
    if (has(useNamedTarget)) {
        if (const SceneObject* named = targetName.empty() ? nullptr : scene().find(targetName))
            return named->position();
        if (ObjectMissingFunc) return ObjectMissingFunc(false);
    }
    return has(useTarget) && target ? target->position() : glm::vec3(value);
}

void LTAnimation::refreshPath() {
    constexpr float near = 1e-5f;
    PathHelpers& helpers = m_pathHelpers;
    const glm::vec3 src = object().position(), dst = pathEnd();
    if (helpers.made && glm::distance(helpers.src, src) < near && glm::distance(helpers.dst, dst) < near)
        return;
    const glm::vec3 way = dst - src;
    const float length = glm::length(way);
    // `side` is at right angles to the way and to the z axis. If the way follows the z axis, the x axis is
    // used instead.
    glm::vec3 side = glm::cross(way, glm::vec3(0, 0, 1));
    if (glm::length(side) < near * std::max(length, 1.f)) side = glm::cross(way, glm::vec3(1, 0, 0));
    helpers.l2w = glm::mat4(1);
    helpers.l2w[3] = glm::vec4(src, 1);
    if (length > near) {
        helpers.l2w[0] = glm::vec4(glm::normalize(side) * length, 0);
        helpers.l2w[1] = glm::vec4(glm::normalize(glm::cross(side, way)) * length, 0);
        helpers.l2w[2] = glm::vec4(way, 0);
    }
    helpers.w2l = glm::inverse(helpers.l2w);
    helpers.src = src;
    helpers.dst = dst;
    helpers.made = true;
}

glm::vec3 LTAnimation::L2W(const glm::vec3& pathPoint) {
    refreshPath();
    return m_pathHelpers.l2w * glm::vec4(pathPoint, 1);
}

glm::vec3 LTAnimation::W2L(const glm::vec3& world) {
    refreshPath();
    return m_pathHelpers.w2l * glm::vec4(world, 1);
}

// The points of the path's curves, in the world. Empty unless each curve has its four points.
std::vector<glm::vec3> LTAnimation::FitBezier() {
    std::vector<glm::vec3> result;
    if (path.size() % 4 != 0) return result;
    for (const glm::vec3& point : path) result.push_back(L2W(point));
    if (has(playFrom)) std::ranges::reverse(result);
    return result;
}
