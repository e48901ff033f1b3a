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

    // In LUFS: of the whole, or of the loudest tenth of a second of what is shorter than three seconds.
    [[nodiscard]] double loudness() const;
    void setLoudness(double wanted, std::string_view name);  // throws DataError when its peaks don't fit then
};
