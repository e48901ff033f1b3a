#pragma once

#include "files/Files.h"

#include <map>

// Makes every sound in content/sounds, as Ogg by its key; see the README there. What was made
// before is taken from `cache`.
std::map<std::string, Bytes> buildSounds(const Path& content, const Path& cache);
