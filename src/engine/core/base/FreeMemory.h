#pragma once

#include <cstddef>

// These functions give unused memory of the heap back to the system. On some systems they do nothing.

void returnLargeBlocks();  // from here on a large block is given back as soon as it is freed
// Also gives back the free memory between blocks in use. Takes some milliseconds, in which other threads may
// wait for memory.
void returnFreePieces();

// Asks the system to use large memory pages for a large block, so that it gets its memory in half the time.
// Call this before anything is written to the block.
void takeLargePages(void* block, std::size_t size);
