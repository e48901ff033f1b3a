#pragma once

#include "files/Files.h"

#include <map>

// Makes all sounds of content/sounds as Ogg files, by key; see the README there. Sounds that haven't changed
// are taken from `cache`.
std::map<std::string, Bytes> buildSounds(const Path& content, const Path& cache);
