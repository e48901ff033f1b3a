#pragma once

#include "files/Files.h"

// Gives somebody without a content server the islands that players fetch. They lie beside a program
// that was built here, in its folder `server`, and are copied as if they had been fetched:
// AssetManager looks at each start whether they are whole. A pack that was copied before, by size
// and date, isn't even read. The program has all other files of that folder, too.
void takeBuiltPacks(const Path& server, const Path& writable);
