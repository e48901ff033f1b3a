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
    const auto group = std::ranges::find(
        groups_, name, [](const Group& one) { return std::string_view(one.settings.parameter); });
    if (name.empty() || group == groups_.end()) return false;
    group->settings.volume = decibels;
    return true;
}

std::optional<float> Mixer::parameter(std::string_view name) const {
    const auto group = std::ranges::find(
        groups_, name, [](const Group& one) { return std::string_view(one.settings.parameter); });
    if (name.empty() || group == groups_.end()) return {};
    return group->settings.volume;
}

const FileMap<std::string, float>* Mixer::findSnapshot(std::string_view name) const {
    const auto found =
        std::ranges::find(snapshots_, name, [](const auto& one) { return std::string_view(one.first); });
    return found == snapshots_.end() ? nullptr : &found->second;
}

void Mixer::transitionTo(std::string_view snapshot, Seconds over) {
    const FileMap<std::string, float>* wanted = findSnapshot(snapshot);
    if (!wanted) return;
    for (Group& group : groups_) {
        group.from = mood(group);
        const auto named = std::ranges::find(
            *wanted, group.settings.name, [](const auto& one) { return std::string_view(one.first); });
        group.to = named == wanted->end() ? group.from : named->second;
    }
    age_ = 0;
    length_ = over;
}

float Mixer::mood(const Group& group) const {
    const float way = age_ >= length_ ? 1 : static_cast<float>(age_ / length_);
    return std::lerp(group.from, group.to, way);
}

float Mixer::gain(std::string_view name) const {
    const auto group = std::ranges::find(
        groups_, name, [](const Group& one) { return std::string_view(one.settings.name); });
    return group == groups_.end() ? 1 : gainOf(group->settings.volume) * gainOf(mood(*group));
}

void Mixer::advance(Seconds frame) { age_ += frame; }
