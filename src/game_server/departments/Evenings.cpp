#include "departments/Evenings.h"

#include "data/Digest.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double hour = 3600, day = 24 * hour;

}  // namespace

double Evenings::draw(const std::string& question) {
    return static_cast<double>(murmur3(bytesOf(question), 7)) / 4294967296.0;
}

// Everybody plays once on most evenings, by the clock of where he lives, and wins his points little
// by little.
double Evenings::played(const std::string& who, std::int64_t start, std::int64_t end, std::int64_t now) {
    const double zone = (std::floor(draw(who + " zone") * 10) - 4) * hour;
    double evenings = 0, played = 0;
    for (int number = 0; static_cast<double>(start) + number * day < static_cast<double>(end); ++number) {
        const std::string evening = who + " evening " + std::to_string(number);
        if (number > 0 && draw(evening + " off") < 0.2) continue;
        const double midnight = std::floor(static_cast<double>(start) / day + number) * day;
        const double begins = midnight + (17.5 + 4.5 * draw(evening)) * hour - zone;
        const double length = (0.2 + draw(evening + " length")) * hour;
        ++evenings;
        played += std::clamp((static_cast<double>(now) - begins) / length, 0.0, 1.0);
    }
    return played / evenings;
}
