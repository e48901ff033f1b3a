#pragma once

#include <cstdint>
#include <string>

// How the people of the server play an event: most a little, some a lot, nearly all in the evening. Who they are decides it, so
// that it is the same whenever somebody asks.
namespace Evenings {

double draw(const std::string& question);  // between 0 and 1, always the same for the same question
// Which part of what somebody will bring home he has by now.
double played(const std::string& who, std::int64_t start, std::int64_t end, std::int64_t now);

}  // namespace Evenings
