#include "clips/Animation.h"

#include "scene/Scene.h"

#include <cmath>

const Asset<AnimationClip>* Animation::find(std::string_view clip) const {
    const auto found = clips_.find(clip);
    return found != clips_.end() && found->second ? &found->second : nullptr;
}

float Animation::length(std::string_view clip) const {
    const Asset<AnimationClip>* found = find(clip);
    return found ? (*found)->length() : 0;
}

bool Animation::playing(std::string_view clip) const {
    return std::ranges::any_of(running_, [clip](const Running& running) { return running.name == clip; });
}

void Animation::add(std::string name, Asset<AnimationClip> clip) { clips_[name] = std::move(clip); }

void Animation::removeAll() {
    running_.clear();
    waiting_.clear();
    clips_.clear();
}

float Animation::begin(std::string_view name, Seconds fade) {
    const Asset<AnimationClip>* clip = find(name);
    if (!clip) return 0;
    Running running{.name = std::string(name), .clip = *clip, .wrap = (*clip)->wrap(), .fade = fade};
    for (const AnimationClip::Track& track : (*clip)->tracks())
        running.nodes.emplace_back(object().find(track.path));
    running_.push_back(std::move(running));
    return (*clip)->length();
}

float Animation::play(std::string_view clip) {
    if (!find(clip)) return 0;
    running_.clear();
    waiting_.clear();
    const float length = begin(clip, 0);
    pose(running_.back(), 0, 1);
    return length;
}

float Animation::play(std::size_t place) {
    return place < clips_.size() ? play((clips_.begin() + static_cast<std::ptrdiff_t>(place))->first) : 0;
}

float Animation::crossFade(std::string_view clip, Seconds over) {
    if (running_.empty() || over <= 0) return play(clip);
    waiting_.clear();
    return begin(clip, over);
}

float Animation::queue(std::string_view clip) { return queueCrossFade(clip, 0); }

float Animation::queueCrossFade(std::string_view clip, Seconds over) {
    if (!find(clip)) return 0;
    if (running_.empty()) return play(clip);
    waiting_.push_back({std::string(clip), over});
    return length(clip);
}

void Animation::stop() {
    running_.clear();
    waiting_.clear();
}

void Animation::rewind() {
    if (!running_.empty()) pose(running_.back(), 0, 1);
    stop();
}

void Animation::showEnd(std::string_view clip) {
    if (!find(clip)) return;
    stop();
    begin(clip, 0);
    pose(running_.back(), running_.back().clip->length(), 1);
    stop();
}

void Animation::setWrap(std::string_view clip, ClipWrap wrap) {
    for (Running& running : running_)
        if (running.name == clip) running.wrap = wrap;
}

void Animation::start() {
    if (autoplay_ && running_.empty()) play(default_);
}

void Animation::frame() {
    if (running_.empty()) return;
    const auto step = static_cast<float>(scene().clock().frame()) * speed_;
    // A mark may call anything, also what plays other clips here; so the list is worked on aside.
    std::vector<Running> now = std::exchange(running_, {});
    std::vector<Waiting> next = std::exchange(waiting_, {});
    std::erase_if(now, [&](Running& running) { return !running.clip || !advance(running, step); });
    if (!running_.empty()) return;
    // What has faded in fully has taken the place of what was before it.
    for (std::size_t i = now.size(); i-- > 1;)
        if (now[i].age >= now[i].fade) {
            now.erase(now.begin(), now.begin() + static_cast<std::ptrdiff_t>(i));
            break;
        }
    running_ = std::move(now);
    waiting_.insert(waiting_.begin(), next.begin(), next.end());
    if (running_.empty() && !waiting_.empty()) {
        const Waiting first = waiting_.front();
        waiting_.erase(waiting_.begin());
        begin(first.name, first.fade);
    }
}

bool Animation::advance(Running& running, float step) {
    const float length = running.clip->length();
    const float before = running.time;
    running.time += step;
    running.age += scene().clock().frame();
    const float strength =
        running.fade > 0 ? static_cast<float>(std::min(running.age / running.fade, 1.0)) : 1;
    const bool over = running.wrap == ClipWrap::once && running.time >= length;
    if (over || length <= 0) {
        pose(running, length, strength);
        callMarks(running, before, length + 1);
        return false;
    }
    float shown = std::fmod(running.time, length);
    if (running.wrap == ClipWrap::pingPong && std::fmod(running.time, 2 * length) >= length)
        shown = length - shown;
    pose(running, shown, strength);
    const float round = std::floor(running.time / length) * length;
    if (round > before) {  // the loop has begun again
        callMarks(running, std::fmod(before, length), length + 1);
        callMarks(running, 0, running.time - round);
    } else {
        callMarks(running, before - round, running.time - round);
    }
    return true;
}

void Animation::pose(const Running& running, float time, float strength) {
    using What = AnimationClip::What;
    const std::vector<AnimationClip::Track>& tracks = running.clip->tracks();
    for (std::size_t i = 0; i < tracks.size(); ++i) {
        SceneObject* node = running.nodes[i].get();
        if (!node) continue;
        const glm::vec4 value = tracks[i].valueAt(time);
        const glm::vec3 vector = value;
        switch (tracks[i].what) {
        case What::move: node->setLocalPosition(glm::mix(node->localPosition(), vector, strength)); break;
        case What::scale: node->setLocalScale(glm::mix(node->localScale(), vector, strength)); break;
        case What::turn:
            if (strength == 1)
                node->setLocalAngles(vector);
            else
                node->setLocalRotation(glm::slerp(node->localRotation(), rotationFrom(vector), strength));
            break;
        case What::active:
            if (node->activeSelf() != (value.x > 0.5f)) node->setActive(value.x > 0.5f);
            break;
        case What::set:
            for (const auto& component : node->components())
                if (component->type().name == tracks[i].component)
                    component->type().write(*component, tracks[i].member, value);
            break;
        }
    }
}

void Animation::callMarks(const Running& running, float from, float to) const {
    for (const AnimationClip::Call& call : running.clip->calls())
        if (call.at >= from && call.at < to)
            BoundCall{.target = object().find(call.path),
                .component = call.component,
                .method = call.method,
                .text = call.text}();
}

void addClipComponents(ComponentTypes& types) { types.add<Animation>("Animation"); }
