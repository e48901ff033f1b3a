#pragma once

#include "files/Files.h"

#include <string>
#include <string_view>
#include <vector>

// Runs another program; what it says is kept in the file `said`, and goes into the DataError when it fails. `what` it
// was to make stands in front.
void runProgram(const std::vector<std::string>& command, const Path& said, std::string_view what);
