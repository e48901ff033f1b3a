#include "run/Curve.h"

WonRange wantedWins(int number, bool hard) {
    constexpr int wave = 5, firstSummit = 40;
    if (number <= 2) return {97, 100};
    if (number <= 6) return {87, 97};
    if (!hard) return number % wave == 1 ? WonRange{76, 88} : WonRange{70, 88};
    return number >= firstSummit && number % (2 * wave) == 0 ? WonRange{42, 50} : WonRange{50, 56};
}
