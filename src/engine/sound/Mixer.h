#pragma once

#include "data/Record.h"
#include "time/Clock.h"

// Sounds whose volume is set together. Volumes are in decibels: 0 is as recorded, -80 silent.
struct SoundGroup {
    std::string name;
    float volume = 0;
    std::string parameter;  // the name under which the program sets `volume`
    RECORD(SoundGroup, name, volume, parameter)
};

// Groups, and named moods ("snapshots"). A mood says how much softer or louder each group is; groups that it
// doesn't name stay as they are.
struct MixerSettings {
    std::vector<SoundGroup> groups;
    FileMap<std::string, FileMap<std::string, float>> snapshots;
    RECORD(MixerSettings, groups, snapshots)
};

// The volume of each group at the moment: its own one and that of the mood, which changes gradually.
class Mixer {
public:
    explicit Mixer(const MixerSettings& settings = {});

    bool setParameter(std::string_view name, float decibels);  // false when there is none
    [[nodiscard]] std::optional<float> parameter(std::string_view name) const;

    void transitionTo(std::string_view snapshot, Seconds over);  // an unknown one changes nothing

    // The factor for sounds of this group. It is 1 for an unknown group.
    [[nodiscard]] float gain(std::string_view group) const;

    [[nodiscard]] bool changing() const { return m_age < m_length; }
    void advance(Seconds frame);

private:
    struct Group : SoundGroup {
        // The mood's part of the volume, at the beginning and at the end of the transition.
        float from = 0, to = 0;
    };
    [[nodiscard]] float mood(const Group& group) const;

    std::vector<Group> m_groups;
    FileMap<std::string, FileMap<std::string, float>> m_snapshots;
    Seconds m_age = 0, m_length = 0;  // of the transition
};

float gainOf(float decibels);
