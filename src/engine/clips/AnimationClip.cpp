#include "clips/AnimationClip.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

namespace {

constexpr std::pair<std::string_view, AnimationClip::What> kinds[] = {{"move", AnimationClip::What::move},
    {"turn", AnimationClip::What::turn}, {"scale", AnimationClip::What::scale},
    {"active", AnimationClip::What::active}, {"set", AnimationClip::What::set}};

constexpr std::pair<std::string_view, Ease> eases[] = {{"linear", Ease::linear}, {"outQuad", Ease::outQuad},
    {"inQuad", Ease::inQuad}, {"inOutQuad", Ease::inOutQuad}, {"inCubic", Ease::inCubic},
    {"outCubic", Ease::outCubic}, {"inOutCubic", Ease::inOutCubic}, {"inSine", Ease::inSine},
    {"outSine", Ease::outSine}, {"inOutSine", Ease::inOutSine}, {"inExpo", Ease::inExpo},
    {"outExpo", Ease::outExpo}, {"outBounce", Ease::outBounce}, {"inBack", Ease::inBack},
    {"outBack", Ease::outBack}, {"outElastic", Ease::outElastic}, {"step", Ease::none}};

glm::vec4 valueFrom(const RecordReader& reader, const Json& json) {
    if (json.is_number()) return glm::vec4(json.get<float>());
    if (json.is_boolean()) return glm::vec4(json.get<bool>() ? 1.f : 0.f);
    glm::vec4 value(0, 0, 0, 1);
    if (!json.is_array() || json.size() > 4) reader.wrongKind(json, "a number or up to four");
    for (std::size_t i = 0; i < json.size(); ++i) reader.at(i).read(json[i], value[static_cast<int>(i)]);
    return value;
}

AnimationClip::Key keyFrom(const RecordReader& reader, const Json& json) {
    if (!json.is_array() || json.size() < 2 || json.size() > 3)
        reader.wrongKind(json, "a time, a value and perhaps an ease");
    AnimationClip::Key key;
    reader.at(std::size_t{0}).read(json[0], key.at);
    key.value = valueFrom(reader.at(1), json[1]);
    if (json.size() == 3) {
        const auto* found =
            std::ranges::find(eases, json[2].get<std::string>(), &std::pair<std::string_view, Ease>::first);
        if (found == std::end(eases)) reader.at(2).wrongKind(json[2], "an ease");
        key.ease = found->second;
    }
    return key;
}

AnimationClip::Track trackFrom(const RecordReader& reader, const Json& json) {
    AnimationClip::Track track;
    track.path = json.value("path", "");
    const Json* keys = nullptr;
    for (const auto& [name, what] : kinds)
        if (const Json* found = reader.find(json, name)) track.what = what, keys = found;
    if (!keys) reader.fail("moves nothing: it has no move, turn, scale, active or set");
    if (track.what == AnimationClip::What::set) {
        const auto target = keys->get<std::string>();
        const std::size_t dot = target.find('.');
        track.component = target.substr(0, dot);
        track.member = dot == target.npos ? "" : target.substr(dot + 1);
        keys = reader.find(json, "keys");
        if (!keys || track.member.empty()) reader.fail("sets no member of a component");
    }
    if (!keys->is_array() || keys->empty()) reader.wrongKind(*keys, "a list of keys");
    for (std::size_t i = 0; i < keys->size(); ++i) track.keys.push_back(keyFrom(reader.at(i), (*keys)[i]));
    if (!std::ranges::is_sorted(track.keys, {}, &AnimationClip::Key::at))
        reader.fail("has keys that aren't in order");
    return track;
}

}  // namespace

std::shared_ptr<AnimationClip> AnimationClip::read(const Json& json, std::string_view name) {
    const RecordStyle style;
    const RecordReader reader{style, name};
    auto clip = std::make_shared<AnimationClip>();
    if (const Json* wrap = reader.find(json, "wrap")) reader.at("wrap").read(*wrap, clip->wrap_);
    if (const Json* length = reader.find(json, "length")) reader.at("length").read(*length, clip->length_);
    if (const Json* tracks = reader.find(json, "tracks"))
        for (std::size_t i = 0; i < tracks->size(); ++i) {
            clip->tracks_.push_back(trackFrom(reader.at("tracks").at(i), (*tracks)[i]));
            clip->length_ = std::max(clip->length_, clip->tracks_.back().keys.back().at);
        }
    if (const Json* calls = reader.find(json, "calls")) reader.at("calls").read(*calls, clip->calls_);
    std::ranges::stable_sort(clip->calls_, {}, &Call::at);
    if (!clip->calls_.empty()) clip->length_ = std::max(clip->length_, clip->calls_.back().at);
    return clip;
}

glm::vec4 AnimationClip::Track::valueAt(float time) const {
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::at);
    if (next == keys.begin()) return next->value;
    const Key& before = *std::prev(next);
    if (next == keys.end()) return before.value;
    if (next->ease == Ease::none) return before.value;
    return glm::mix(before.value, next->value, ease(next->ease, (time - before.at) / (next->at - before.at)));
}
