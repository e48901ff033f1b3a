#pragma once

#include "files/Files.h"

using Words = std::vector<std::string>;

// Runs another program and waits for its end. If it fails, throws DataError with the program's message.
// `what` names the file that is being made.
void runProgram(const Words& command, std::string_view what);

// Lets another program make this file. In the command, the file is called `newFile`. The program writes it
// into memory, and only a complete file is saved, because sox and fluidsynth report no error when the disk
// is full.
inline const std::string newFile = "/dev/fd/3";
void makeFile(const Path& file, const Words& command, std::string_view what);

// Runs a Python script with these arguments. Python keeps no compiled form of it, which it would still take
// after a second change within the same second.
void runPython(Words script, std::string_view what);
