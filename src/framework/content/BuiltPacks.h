#pragma once

#include "files/Files.h"

// Players fetch the packs of the islands from the content server. A program that was built here has
// them beside it, in the folder `server`. Without a content server they are copied from there to
// where fetched packs lie, and AssetManager checks them at each start in the same way. A pack whose
// copy has the same size and date isn't read again. The program has all other files of that folder,
// too.
void takeBuiltPacks(const Path& server, const Path& writable);
