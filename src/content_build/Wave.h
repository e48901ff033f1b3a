#pragma once

#include "files/Files.h"

// Sound on its way into its file: 44100 moments a second, each with one number or two.
class Wave {
public:
    static constexpr int rate = 44100;
    int channels = 2;
    std::vector<float> values;

    static Wave read(const Path& wav);  // with floating-point numbers, as our programs are told to write them
    void write(const Path& wav) const;

    [[nodiscard]] std::size_t valuesIn(double seconds) const;

    // In LUFS. A sound that is heard once is as loud as its loudest tenth of a second; music that
    // goes round, as it is on the whole.
    enum class Measured { loudestTenth, whole };
    [[nodiscard]] double loudness(Measured measured) const;
    // Throws DataError if the peaks don't fit at that loudness.
    void setLoudness(double wanted, Measured measured, std::string_view name);
};
