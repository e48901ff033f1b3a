#pragma once

#include <cstddef>

// How often this program has asked for memory on the heap. For what promises to need none.
std::size_t allocationCount();
