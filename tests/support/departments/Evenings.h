#pragma once

#include <cstdint>
#include <string>

// How the server's made-up people play an event: most a little, some a lot, nearly all in the
// evening. It follows from who they are, so it is the same whenever somebody asks.
namespace Evenings {

double draw(const std::string& question);  // between 0 and 1, always the same for the same question
// Which part of his points in a run somebody has won by now, between 0 and 1.
double played(const std::string& who, std::int64_t start, std::int64_t end, std::int64_t now);

}  // namespace Evenings
