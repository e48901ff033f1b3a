#pragma once

#include <cstddef>

// What the heap keeps of memory that nobody uses any more. Where it can't be told what to do, nothing happens.

void returnLargeBlocks();  // from here on they go back to the system at once
// Now also what is free between pieces in use. Takes some milliseconds, in which others may wait for memory.
void returnFreePieces();

// For a large block that nothing was written to yet. The system then hands it out in large pieces, which takes half as long.
void takeLargePages(void* block, std::size_t size);
