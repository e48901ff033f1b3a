#include "sound/Mixer.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float silent = -80;
}

float gainOf(float decibels) { return decibels <= silent ? 0 : std::pow(10.f, decibels / 20); }

Mixer::Mixer(const MixerSettings& settings) : snapshots_(settings.snapshots) {
    for (const SoundGroup& group : settings.groups) groups_.push_back({group});
}

bool Mixer::setParameter(std::string_view name, float decibels) {
    const auto group = std::ranges::find(groups_, name, &SoundGroup::parameter);
    if (name.empty() || group == groups_.end()) return false;
    group->volume = decibels;
    return true;
}

std::optional<float> Mixer::parameter(std::string_view name) const {
    const auto group = std::ranges::find(groups_, name, &SoundGroup::parameter);
    if (name.empty() || group == groups_.end()) return {};
    return group->volume;
}

void Mixer::transitionTo(std::string_view snapshot, Seconds over) {
    const auto wanted = snapshots_.find(snapshot);
    if (wanted == snapshots_.end()) return;
    for (Group& group : groups_) {
        group.from = mood(group);
        const auto named = wanted->second.find(group.name);
        group.to = named == wanted->second.end() ? group.from : named->second;
    }
    age_ = 0;
    length_ = over;
}

float Mixer::mood(const Group& group) const {
    const float way = age_ >= length_ ? 1 : static_cast<float>(age_ / length_);
    return std::lerp(group.from, group.to, way);
}

float Mixer::gain(std::string_view name) const {
    const auto group = std::ranges::find(groups_, name, &SoundGroup::name);
    return group == groups_.end() ? 1 : gainOf(group->volume) * gainOf(mood(*group));
}

void Mixer::advance(Seconds frame) { age_ += frame; }
