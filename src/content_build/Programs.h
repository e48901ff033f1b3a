#pragma once

#include "files/Files.h"

using Words = std::vector<std::string>;

// Runs another program to its end. When that fails, throws DataError with what the program said;
// `what` names the file that it was run for.
void runProgram(const Words& command, std::string_view what);

// Has another program make this file, which stands as `newFile` in the command. The program writes
// into memory, and only a whole file reaches the disk: sox and fluidsynth call it a success when
// the disk is full.
inline const std::string newFile = "/dev/fd/3";
void makeFile(const Path& file, const Words& command, std::string_view what);

// Runs a script with its arguments. What Python compiles lies in the cache, not beside the script.
void runPython(Words script, const Path& cache, std::string_view what);
