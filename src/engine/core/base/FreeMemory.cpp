/*
 * Hands advice about heap memory to Linux and glibc, and does nothing on other systems.
 */
#include "base/FreeMemory.h"

#include <cstdint>

#ifdef __linux__
#include <sys/mman.h>

void takeLargePages(void* block, std::size_t size) {
    constexpr std::uintptr_t page = 4096;
    // Rounds inwards to whole pages, as madvise needs an aligned start: 10000 bytes at 5000 give
    // 8192 to 12288.
    const auto begin = reinterpret_cast<std::uintptr_t>(block), first = (begin + page - 1) / page * page,
               end = (begin + size) / page * page;
    if (first < end) madvise(reinterpret_cast<void*>(first), end - first, MADV_HUGEPAGE);
}
#else
void takeLargePages(void*, std::size_t) {}
#endif

#ifdef __GLIBC__
#include <malloc.h>

void returnLargeBlocks() { mallopt(M_MMAP_THRESHOLD, 1 << 20); }
void returnFreePieces() { malloc_trim(0); }
#else
void returnLargeBlocks() {}
void returnFreePieces() {}
#endif
