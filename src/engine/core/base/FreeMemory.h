#pragma once

#include <cstddef>

// Gives unused memory that the heap keeps back to the system. Where the heap can't be told to,
// nothing happens.

void returnLargeBlocks();  // from here on a freed large block goes back at once
// Gives back what is free between pieces in use, too. Takes some milliseconds, in which other
// threads may wait for memory.
void returnFreePieces();

// For a large block to which nothing was written yet. The system then hands it out in large pages,
// which takes half as long.
void takeLargePages(void* block, std::size_t size);
