#pragma once

#include "files/Files.h"

// On a tour a program plays by itself, and leaves pictures in a folder where somebody may keep
// other things too. All else that it writes goes into one more folder beside the pictures, which
// has a name that nobody else uses. A list of the pictures lies in it: so the next tour knows
// what it may delete.

// Deletes what this program's last tour has left among the pictures, and nothing else. Returns
// the folder for all that the program writes on the next one; it isn't made yet.
[[nodiscard]] Path beginTour(const Path& pictures, const std::string& program);
// Adds a picture to the list, before it is made. `written` is where the program writes: when that
// is no tour's folder, nothing happens.
void listTourPicture(const Path& written, const std::string& picture);
