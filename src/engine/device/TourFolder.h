#pragma once

#include "files/Files.h"

// On a tour a program plays by itself, and leaves pictures in a folder where somebody may keep other
// files, too. All else that the program writes is put into a folder of its own beside the pictures.
// There also lies a list of the pictures, so that the next tour knows which ones it may delete.

// The folder for all else that the program will write. It isn't made yet.
[[nodiscard]] Path tourFiles(const Path& pictures, const std::string& program);
// Deletes what this program's last tour has left, also its pictures. Only the `OnlyRun` in the folder
// `written` may call this, or it would take away what another tour is working with.
void beginTour(const Path& written);
// Adds a picture to the list; call it before the picture is written. `written` is the folder in which the
// program writes. If that isn't a tour's folder, nothing happens.
void listTourPicture(const Path& written, const std::string& picture);
