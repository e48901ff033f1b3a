#include "clips/Animation.h"

#include "base/Faults.h"
#include "scene/Scene.h"

#include <cmath>

HeldClip::HeldClip(Asset<AnimationClip> of)
    : clip(std::move(of)), wrap(clip ? clip->wrap() : ClipWrap::once) {}

void readValue(const RecordReader& reader, const Json& json, HeldClip& value) {
    if (json.is_object()) {
        value = HeldClip(AnimationClip::read(json, reader));
    } else {
        Asset<AnimationClip> clip;
        readValue(reader, json, clip);
        value = HeldClip(std::move(clip));
    }
}

std::string_view Animation::nameAt(std::size_t place) const {
    return place < m_clips.size()
               ? std::string_view(m_clips.begin()[static_cast<std::ptrdiff_t>(place)].first)
               : std::string_view();
}

const HeldClip* Animation::find(std::string_view clip) const {
    const auto found = m_clips.find(clip);
    return found != m_clips.end() && found->second.clip ? &found->second : nullptr;
}

Asset<AnimationClip> Animation::clip(std::string_view name) const {
    const HeldClip* held = find(name);
    return held ? held->clip : nullptr;
}

float Animation::length(std::string_view clip) const {
    const HeldClip* held = find(clip);
    return held ? held->clip->length() : 0;
}

float Animation::speed(std::string_view clip) const {
    const HeldClip* held = find(clip);
    return held ? held->speed : 1;
}

void Animation::setSpeed(std::string_view clip, float speed) {
    if (const auto found = m_clips.find(clip); found != m_clips.end())
        found->second.speed = std::max(speed, 0.f);
}

void Animation::setWrap(std::string_view clip, ClipWrap wrap) {
    if (const auto found = m_clips.find(clip); found != m_clips.end()) found->second.wrap = wrap;
}

void Animation::add(std::string name, Asset<AnimationClip> clip) {
    if (playing(name)) stop();
    m_clips[name] = HeldClip(std::move(clip));
}

void Animation::removeAll() {
    stop();
    m_clips.clear();
}

void Animation::enable() {
    if (m_autoplay && !m_playing) play();
}

float Animation::crossFade(std::string_view clip, Seconds over) {
    const HeldClip* held = find(clip);
    if (!held) return 0;
    m_waiting.clear();
    begin(*held, clip, over);
    pose(0);
    return m_clip->length();
}

float Animation::queueCrossFade(std::string_view clip, Seconds over) {
    if (!find(clip)) return 0;
    if (!m_playing) return crossFade(clip, over);
    m_waiting.push_back({std::string(clip), over});
    return length(clip);
}

void Animation::showEnd(std::string_view clip) {
    const HeldClip* held = find(clip);
    if (!held) return;
    begin(*held, clip, 0);
    stop();
    pose(m_clip->length());
}

void Animation::goOnAs(const Animation& other) {
    if (!m_playing || !other.playing(m_current)) return;
    m_time = other.m_time;
    pose();
}

void Animation::stop() {
    m_playing = false;
    m_waiting.clear();
    ++m_run;
}

void Animation::rewind() {
    stop();
    m_fade = 0;
    pose(0);
}

void Animation::begin(const HeldClip& held, std::string_view name, Seconds fade) {
    m_current = name;
    m_clip = held.clip;
    m_moved.clear();
    for (std::size_t i = 0; i < m_clip->tracks().size(); ++i) {
        const AnimationClip::Track& track = m_clip->tracks()[i];
        if (SceneObject* target = object().find(track.path))
            if (std::optional<Channel> channel = Channel::find(*target, track.member)) {
                const glm::vec4 from = fade > 0 ? channel->read() : glm::vec4(0);
                m_moved.push_back({std::move(*channel), i, from});
            }
    }
    m_time = m_faded = 0;
    m_fade = fade;
    m_begunIn = object().scene() ? scene().clock().frameNumber() : 0;
    m_playing = true;
    ++m_run;
}

void Animation::pose() const {
    const auto length = static_cast<Seconds>(m_clip->length());
    const Seconds onTheWayBack = 2 * length - m_time;  // when a clip plays to and fro
    pose(static_cast<float>(m_time > length ? onTheWayBack : m_time));
}

void Animation::pose(float time) const {
    if (!m_clip) return;
    const float there = m_faded < m_fade ? static_cast<float>(m_faded / m_fade) : 1;
    for (const auto& [channel, track, begin] : m_moved) {
        glm::vec4 value = m_clip->tracks()[track].valueAt(time, channel.steps());
        if (there < 1 && !channel.steps()) {
            glm::vec4 from = begin;
            if (channel.turns())  // takes the shorter way round
                for (int i = 0; i < 3; ++i) from[i] = value[i] - std::remainder(value[i] - begin[i], 360.f);
            value = glm::mix(from, value, there);
        }
        channel.write(value);
    }
}

void Animation::frame() {
    if (!m_playing || m_begunIn == scene().clock().frameNumber()) return;
    // The part of a frame that a clip doesn't need goes to the next clip, so that a chain stays exact on
    // slow frames.
    std::optional<Seconds> left = scene().clock().frame();
    while (left && m_playing) {
        const unsigned run = m_run;
        left = advance(*left);
        // No waiting clip begins if this one goes on, or if one of its calls has started or stopped a clip.
        if (!left || run != m_run) return;
        m_playing = false;
        if (m_waiting.empty()) return;
        const Waiting next = std::move(m_waiting.front());
        m_waiting.erase(m_waiting.begin());
        if (const HeldClip* held = find(next.clip)) {
            begin(*held, next.clip, next.fade);
            pose(0);
        }
    }
}

// Moves the clip on by a frame. Returns the part of the frame that is left after the clip's end; none while
// the clip goes on.
std::optional<Seconds> Animation::advance(Seconds frame) {
    const HeldClip* held = find(m_current);
    if (!held || !m_clip) return frame;        // the clip's pack was unloaded meanwhile
    const Asset<AnimationClip> clip = m_clip;  // methods that the clip calls may replace it
    const bool swings = held->wrap == ClipWrap::pingPong;
    const Seconds speed = static_cast<Seconds>(held->speed), length = static_cast<Seconds>(clip->length());
    const Seconds round = swings ? 2 * length : length;
    const Seconds from = m_time, reached = from + frame * speed;
    const bool over = reached >= round;
    const bool again = over && held->wrap != ClipWrap::once && length > 0;
    m_faded += frame;
    m_time = again ? std::fmod(reached, round) : std::min(reached, round);
    pose();

    const unsigned run = m_run;
    callMarks(*clip, static_cast<float>(from), static_cast<float>(reached), over);
    if (again && run == m_run) callMarks(*clip, 0, static_cast<float>(m_time), false);
    if (!over || again) return std::nullopt;
    return speed > 0 ? (reached - round) / speed : frame;
}

void Animation::callMarks(const AnimationClip& clip, float from, float to, bool withEnd) {
    const unsigned run = m_run;
    for (const AnimationClip::Call& call : clip.calls())
        if (call.at >= from && (call.at < to || withEnd)) {
            const BoundCall bound{
                object().find(call.path), call.component, call.method, call.text, call.number};
            guarded("call of a clip", &typeid(Animation), bound);
            if (run != m_run) return;
        }
}

std::vector<std::string> Animation::looseEnds() const {
    std::vector<std::string> found;
    for (const auto& [name, held] : m_clips) {
        if (!held.clip) continue;
        for (const AnimationClip::Track& track : held.clip->tracks()) {
            SceneObject* target = object().find(track.path);
            if (!target)
                found.push_back(fmt::format(
                    "{}: its clip '{}' moves '{}', where no object is", object().path(), name, track.path));
            else if (!Channel::find(*target, track.member))
                found.push_back(fmt::format("{}: its clip '{}' moves '{}' of '{}', which has no such value",
                    object().path(), name, track.member, track.path));
        }
        for (const AnimationClip::Call& call : held.clip->calls())
            if (!object().find(call.path))
                found.push_back(fmt::format(
                    "{}: its clip '{}' calls '{}', where no object is", object().path(), name, call.path));
    }
    return found;
}

void addClipComponents(ComponentTypes& types) { types.add<Animation>(); }
