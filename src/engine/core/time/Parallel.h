#pragma once

#include <cstddef>
#include <functional>

// Runs `work` for 0 .. count - 1 on all cores, and waits until all are done. Then it throws the first
// exception, if there was any.
void eachInParallel(std::size_t count, const std::function<void(std::size_t)>& work);
