#pragma once

#include "files/Files.h"

// On a tour a program plays by itself, and leaves pictures in a folder where somebody may keep other
// files, too. All else that the program writes is put into a folder of its own beside the pictures.
// There also lies a list of the pictures, so that the next tour knows which ones it may delete.

// Deletes the pictures of this program's last tour, and nothing else. Returns the
// folder for all else that the program will write; that folder isn't made yet.
[[nodiscard]] Path beginTour(const Path& pictures, const std::string& program);
// Adds a picture to the list; call it before the picture is written. `written` is the
// folder in which the program writes. If that isn't a tour's folder, nothing happens.
void listTourPicture(const Path& written, const std::string& picture);
