#pragma once

#include "files/Files.h"

// What players fetch lies beside a program that was built here, in its folder `server`. Who has no content server gets it from
// there, as if it had been fetched: AssetManager looks at each start whether it is whole. What came before, by size and date, isn't
// even read.
void takeBuiltPacks(const Path& server, const Path& writable);
