#pragma once

// What the heap keeps of memory that nobody uses any more. Where it can't be told what to do, nothing happens.

void returnLargeBlocks();  // from here on they go back to the system at once
// Now also what is free between pieces in use. Takes some milliseconds, in which others may wait for memory.
void returnFreePieces();
