#pragma once

#include "files/Files.h"

// For a program without a content server: copies the packs of the islands to where fetched packs lie. They
// come from the folder `server`, which the build has put beside the program. AssetManager checks them at each
// start, like fetched ones. A pack whose copy has the same size and date isn't copied again. Other files of
// that folder aren't needed, since the folder `content` has them, too. Returns false when there is no room
// for a pack.
bool takeBuiltPacks(const Path& server, const Path& writable);
