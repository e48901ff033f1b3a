#pragma once

#include <cstddef>

// How often this program has asked for memory on the heap; for tests of code that promises to need none.
std::size_t allocationCount();
