#pragma once

#include "data/Record.h"
#include "time/Clock.h"

// A group of sounds that is made louder and softer together. Loudness is in decibels: 0 as
// recorded, -80 silent.
struct SoundGroup {
    std::string name;
    float volume = 0;
    std::string parameter;  // the name under which the program sets `volume`
    RECORD(SoundGroup, name, volume, parameter)
};

// Named moods: how much softer or louder each group is in them. What a mood doesn't name stays as it is.
struct MixerSettings {
    std::vector<SoundGroup> groups;
    FileMap<std::string, FileMap<std::string, float>> snapshots;
    RECORD(MixerSettings, groups, snapshots)
};

// How loud each group is now: its own volume and that of the mood, which changes over time.
class Mixer {
public:
    explicit Mixer(const MixerSettings& settings = {});

    bool setParameter(std::string_view name, float decibels);  // false when there is none
    [[nodiscard]] std::optional<float> parameter(std::string_view name) const;

    void transitionTo(std::string_view snapshot, Seconds over);  // an unknown one changes nothing

    // What to multiply a sound of this group by. A sound without a known group is as
    // loud as recorded.
    [[nodiscard]] float gain(std::string_view group) const;

    [[nodiscard]] bool changing() const { return m_age < m_length; }
    void advance(Seconds frame);

private:
    struct Group : SoundGroup {
        float from = 0, to = 0;  // what the mood adds
    };
    [[nodiscard]] float mood(const Group& group) const;

    std::vector<Group> m_groups;
    FileMap<std::string, FileMap<std::string, float>> m_snapshots;
    Seconds m_age = 0, m_length = 0;  // of the transition
};

float gainOf(float decibels);
