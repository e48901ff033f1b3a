#pragma once

#include <chrono>
#include <optional>
#include <string>

// A moment as files and servers write it: "2026-12-24T18:00:00", also with a blank in the middle, without the seconds, or
// with a zone behind it, which always says UTC. None when it is no such date.
std::optional<std::chrono::sys_seconds> readDate(std::string text);
