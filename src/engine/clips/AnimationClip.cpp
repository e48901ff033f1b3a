#include "clips/AnimationClip.h"

#include <algorithm>

namespace {

// Reads the value of a key, which has four parts. A number sets all of them, a list the first ones. A text is
// a colour.
glm::vec4 valueFrom(const Json& json, const RecordReader& reader) {
    if (json.is_boolean()) return glm::vec4(json.get<bool>() ? 1.f : 0.f);
    if (json.is_number()) return glm::vec4(json.get<float>());
    if (json.is_string()) {
        Colour colour;
        reader.read(json, colour);
        return {colour.r, colour.g, colour.b, colour.a};
    }
    if (!json.is_array() || json.size() < 2 || json.size() > 4)
        reader.wrongKind(json, "a number, a list of two to four, or a colour");
    glm::vec4 value(0);
    for (std::size_t i = 0; i < json.size(); ++i)
        reader.at(i).read(json[i], value[static_cast<glm::vec4::length_type>(i)]);
    return value;
}

AnimationClip::Key keyFrom(const Json& json, const RecordReader& reader) {
    if (!json.is_array() || json.size() < 2 || json.size() > 3)
        reader.wrongKind(json, "a key [time, value, ease]");
    AnimationClip::Key key;
    reader.at(0).read(json[0], key.at);
    key.value = valueFrom(json[1], reader.at(1));
    if (json.size() > 2) reader.at(2).read(json[2], key.ease);
    return key;
}

AnimationClip::Track trackFrom(
    const std::string& path, const std::string& member, const Json& keys, const RecordReader& reader) {
    if (!keys.is_array() || keys.empty()) reader.wrongKind(keys, "a list of keys");
    AnimationClip::Track track{path, member, {}};
    for (std::size_t i = 0; i < keys.size(); ++i) {
        track.keys.push_back(keyFrom(keys[i], reader.at(i)));
        if (i > 0 && track.keys[i].at < track.keys[i - 1].at) reader.at(i).fail("comes before its time");
    }
    return track;
}

struct ClipSettings {
    float length = 0;
    ClipWrap wrap = ClipWrap::once;
    FileMap<std::string, FileMap<std::string, Json>> tracks;
    std::vector<AnimationClip::Call> calls;
    RECORD(ClipSettings, length, wrap, tracks, calls)
};

}  // namespace

glm::vec4 AnimationClip::Track::valueAt(float time, bool steps) const {
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::at);
    if (next == keys.begin()) return next->value;
    const Key& before = next[-1];
    if (next == keys.end() || steps) return before.value;
    return glm::mix(before.value, next->value, ease(next->ease, (time - before.at) / (next->at - before.at)));
}

std::shared_ptr<AnimationClip> AnimationClip::read(const Json& json, const RecordReader& reader) {
    ClipSettings settings;
    reader.read(json, settings);
    auto clip = std::make_shared<AnimationClip>();
    clip->m_wrap = settings.wrap;
    clip->m_length = settings.length;
    for (const auto& [path, members] : settings.tracks)
        for (const auto& [member, keys] : members) {
            clip->m_tracks.push_back(trackFrom(path, member, keys, reader.at("tracks").at(path).at(member)));
            clip->m_length = std::max(clip->m_length, clip->m_tracks.back().keys.back().at);
        }
    clip->m_calls = std::move(settings.calls);
    std::ranges::stable_sort(clip->m_calls, {}, &Call::at);
    if (!clip->m_calls.empty()) clip->m_length = std::max(clip->m_length, clip->m_calls.back().at);
    return clip;
}

std::shared_ptr<AnimationClip> AnimationClip::read(const Json& json, std::string_view name) {
    const RecordStyle style{.knownOnly = true};
    return read(json, RecordReader{style, name});
}
