#pragma once

#include <cstddef>
#include <functional>
#include <string_view>

// Prints in a terminal what is being made. The next message replaces this one.
void sayProgress(std::string_view what);

// Does the same as eachInParallel, and prints in a terminal how many are done.
void eachWithProgress(std::string_view what, std::size_t count, const std::function<void(std::size_t)>& work);

void endProgress();
