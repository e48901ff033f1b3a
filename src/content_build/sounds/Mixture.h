#pragma once

#include "common/Programs.h"

#include <functional>
#include <set>

// A sound that is mixed of a few voices: tones made by sox, other sounds, single notes of instruments.
// content/sounds/README.md explains the lines.
class Mixture {
public:
    explicit Mixture(std::string name) : m_name(std::move(name)) {}  // the name is used in messages

    void add(const Words& line);
    [[nodiscard]] const std::set<std::string>& plays() const { return m_plays; }
    [[nodiscard]] std::string text() const;  // equal for mixtures that sound the same
    void write(const Path& wav, const std::function<Path(const std::string& sound)>& wavOf) const;

    // A single note is a sound of its own. Its name says all about it: "_note 12 c5".
    [[nodiscard]] static bool isNote(std::string_view sound) { return sound.starts_with("_note "); }
    [[nodiscard]] static std::string tuneOfNote(std::string_view sound);

private:
    struct Voice {
        std::string plays;  // the name of another sound or of a note; empty: sox makes a tone
        Words effects;
    };
    std::string m_name;
    std::vector<Voice> m_voices;
    std::set<std::string> m_plays;
    Words m_effects;
    std::optional<double> m_loudness;
};
