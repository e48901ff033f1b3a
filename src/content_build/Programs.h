#pragma once

#include "files/Files.h"

using Words = std::vector<std::string>;

// Runs another program to its end. Throws DataError with what it said when it fails; `what` says for which file.
void runProgram(const Words& command, std::string_view what);

// Has another program make this file, which stands as `newFile` in the command. It writes into memory, and only what is whole
// reaches the disk: sox and fluidsynth call it a success when that is full.
inline const std::string newFile = "/dev/fd/3";
void makeFile(const Path& file, const Words& command, std::string_view what);

// A script and its arguments; what Python compiles lies in the cache, not beside the script.
void runPython(Words script, const Path& cache, std::string_view what);
