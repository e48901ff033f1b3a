#pragma once

#include <cstddef>

// These functions give unused memory of the heap back to the system. On some systems they do nothing.

void returnLargeBlocks();  // from here on a large block is given back as soon as it is freed
// Also gives back the free memory between blocks in use. Takes some milliseconds, in
// which other threads may wait for memory.
void returnFreePieces();

// For a large block to which nothing was written yet. The system then hands it out in large pages,
// which takes half as long.
void takeLargePages(void* block, std::size_t size);
