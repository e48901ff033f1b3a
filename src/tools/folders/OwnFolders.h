#pragma once

#include "files/Files.h"

// The folders of this checkout, for tests and developers' programs. The game itself doesn't use them. Sources
// that call these functions compile to the same result in every checkout, so ccache can share it.
Path contentFolder();
Path programFolder();  // the results of the build: programs, packs, pictures
Path testsFolder();
