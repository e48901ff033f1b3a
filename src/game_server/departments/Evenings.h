#pragma once

#include <cstdint>
#include <string>

// How the made-up people of the server play an event: most a little, some a lot, nearly all in the evening.
// The result depends only on the person, the run and the time, so it is the same for everybody who asks.
namespace Evenings {

double draw(const std::string& question);  // between 0 and 1, always the same for the same question
// The part of his points in a run that somebody has won by now, between 0 and 1.
double played(const std::string& who, std::int64_t start, std::int64_t end, std::int64_t now);

}  // namespace Evenings
