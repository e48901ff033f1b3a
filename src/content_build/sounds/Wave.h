#pragma once

#include "files/Files.h"

// A sound before it is written into its file: 44100 samples a second, for one channel or two.
class Wave {
public:
    static constexpr int rate = 44100;
    int channels = 2;
    std::vector<float> values;

    static Wave read(const Path& wav);  // reads floating-point numbers; our programs are told to write these
    void write(const Path& wav) const;

    [[nodiscard]] std::size_t valuesIn(double seconds) const;

    // The loudness in LUFS: of the loudest tenth of a second for short sounds, of the whole for music
    // that repeats.
    enum class Measured { loudestTenth, whole };
    [[nodiscard]] double loudness(Measured measured) const;
    // Throws DataError if the sound would be too loud at its peaks.
    void setLoudness(double wanted, Measured measured, std::string_view name);
};
