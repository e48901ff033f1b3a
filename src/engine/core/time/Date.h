#pragma once

#include <chrono>
#include <optional>
#include <string>

// Reads a moment as files and servers write it: "2026-12-24T18:00:00". It may have a blank in the
// middle, no seconds, or a zone at its end, which always means UTC. None when the text is no such date.
std::optional<std::chrono::sys_seconds> readDate(std::string text);
// Reads a moment with parts of a second and the zone that it was written in: "2026-12-24T18:00:00.250+01:00".
std::optional<std::chrono::sys_time<std::chrono::milliseconds>> readMoment(const std::string& text);
