#pragma once

#include <cstddef>
#include <functional>

// Runs `work` for 0 .. count - 1 on all cores. The first exception comes out when all are done.
void eachInParallel(std::size_t count, const std::function<void(std::size_t)>& work);
