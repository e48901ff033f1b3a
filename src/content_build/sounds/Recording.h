#pragma once

#include "sounds/Tune.h"
#include "sounds/Wave.h"

// A tune that is played with the instruments of the sound font. Nobody hears where a loop repeats.
class Recording {
public:
    Recording(const Tune& tune, std::string_view name);  // the name is used in messages
    // Hash of everything that changes the sound.
    [[nodiscard]] const std::string& hash() const { return m_hash; }
    void write(const Path& wav) const;

private:
    void closeLoop(Wave& sound) const;

    std::string m_name, m_effects, m_hash;
    std::optional<double> m_loudness;
    bool m_loop;
    Bytes m_midi;
    double m_leadIn, m_length;
};
