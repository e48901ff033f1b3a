#pragma once

#include <cstddef>

// These give the system back what the heap keeps although nobody uses it. They do nothing where the
// heap can't be told to.

void returnLargeBlocks();  // from here on a freed large block goes back at once
// Gives back what is free between pieces in use, too. Takes some milliseconds, in which other
// threads may wait for memory.
void returnFreePieces();

// For a large block to which nothing was written yet. The system then hands it out in large pages,
// which takes half as long.
void takeLargePages(void* block, std::size_t size);
