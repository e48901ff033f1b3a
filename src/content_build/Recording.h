#pragma once

#include "Tune.h"
#include "Wave.h"

// A tune, played with the instruments of the sound font. A loop goes round without a seam.
class Recording {
public:
    Recording(const Tune& tune, std::string_view name);               // the name stands in messages
    [[nodiscard]] const std::string& hash() const { return m_hash; }  // of all that is heard
    void write(const Path& wav) const;

private:
    void closeLoop(Wave& sound) const;

    std::string m_name, m_effects, m_hash;
    std::optional<double> m_loudness;
    bool m_loop;
    Bytes m_midi;
    double m_leadIn, m_length;
};
