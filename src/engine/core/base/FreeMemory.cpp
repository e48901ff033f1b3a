#include "base/FreeMemory.h"

#ifdef __GLIBC__
#include <malloc.h>

void returnLargeBlocks() { mallopt(M_MMAP_THRESHOLD, 1 << 20); }
void returnFreePieces() { malloc_trim(0); }
#else
void returnLargeBlocks() {}
void returnFreePieces() {}
#endif
