#pragma once

#include "files/Files.h"

// The first of the packs without which no game begins that is missing from `shipped`, the folder of the files
// that came with the program, or can't be read. Empty when all are sound.
std::string faultyPack(const Path& shipped);
