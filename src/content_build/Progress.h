#pragma once

#include <cstddef>
#include <functional>
#include <string_view>

// Says in a terminal what is being made. The next message takes its line.
void sayProgress(std::string_view what);

// Like eachInParallel, and tells in a terminal how many are done.
void eachWithProgress(std::string_view what, std::size_t count, const std::function<void(std::size_t)>& work);

void endProgress();
