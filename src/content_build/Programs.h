#pragma once

#include "files/Files.h"

using Words = std::vector<std::string>;

// Runs another program to its end. Throws DataError with what it said when it fails; `what` says for which file.
void runProgram(const Words& command, std::string_view what);
