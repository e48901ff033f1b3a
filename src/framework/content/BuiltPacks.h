#pragma once

#include "files/Files.h"

// What players fetch lies beside a program that was built here, in its folder `server`. Who has no content server gets the islands
// from there, as if they had been fetched: AssetManager looks at each start whether they are whole. What came before, by size and
// date, isn't even read. All else that lies there the program has, too.
void takeBuiltPacks(const Path& server, const Path& writable);
