#include "run/Curve.h"

WonRange wantedWins(int number, bool hard) {
    constexpr int kindLevels = 30, wave = 5, climbs = 70;
    if (number <= 2) return {97, 100};
    if (number <= 6) return {87, 97};
    if (number <= kindLevels) return hard ? WonRange{50, 56} : WonRange{70, 88};
    if (number > climbs && !hard) return number % wave == 1 ? WonRange{76, 92} : WonRange{68, 86};
    if (number > climbs && number % (2 * wave) != 0) return {42, 60};
    if (hard) return {35, 52};
    constexpr WonRange rising[wave] = {{72, 90}, {65, 82}, {60, 78}, {52, 70}, {52, 70}};
    return rising[(number - 1) % wave];
}
