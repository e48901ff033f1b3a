#include "sound/Mixer.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float silent = -80;
}

float gainOf(float decibels) { return decibels <= silent ? 0 : std::pow(10.f, decibels / 20); }

Mixer::Mixer(const MixerSettings& settings) : m_snapshots(settings.snapshots) {
    for (const SoundGroup& group : settings.groups) m_groups.push_back({group});
}

bool Mixer::setParameter(std::string_view name, float decibels) {
    const auto group = std::ranges::find(m_groups, name, &SoundGroup::parameter);
    if (name.empty() || group == m_groups.end()) return false;
    group->volume = decibels;
    return true;
}

std::optional<float> Mixer::parameter(std::string_view name) const {
    const auto group = std::ranges::find(m_groups, name, &SoundGroup::parameter);
    if (name.empty() || group == m_groups.end()) return {};
    return group->volume;
}

void Mixer::transitionTo(std::string_view snapshot, Seconds over) {
    const auto wanted = m_snapshots.find(snapshot);
    if (wanted == m_snapshots.end()) return;
    for (Group& group : m_groups) {
        group.from = mood(group);
        const auto named = wanted->second.find(group.name);
        group.to = named == wanted->second.end() ? group.from : named->second;
    }
    m_age = 0;
    m_length = over;
}

float Mixer::mood(const Group& group) const {
    const float way = m_age >= m_length ? 1 : static_cast<float>(m_age / m_length);
    return std::lerp(group.from, group.to, way);
}

float Mixer::gain(std::string_view name) const {
    const auto group = std::ranges::find(m_groups, name, &SoundGroup::name);
    return group == m_groups.end() ? 1 : gainOf(group->volume) * gainOf(mood(*group));
}

void Mixer::advance(Seconds frame) { m_age += frame; }
