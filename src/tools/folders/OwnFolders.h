#pragma once

#include "files/Files.h"

// Where this checkout lies, for tests and makers' programs; the game itself never asks. Sources
// that name these functions compile to the same in every checkout, so that ccache serves them all.
Path contentFolder();
Path programFolder();  // what is built: programs, packs, pictures
Path testsFolder();
