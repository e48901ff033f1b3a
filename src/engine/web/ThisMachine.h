#pragma once

#include <string>

// The names of the machine on which the program runs.
inline constexpr const char* thisMachine[] = {"localhost", "127.0.0.1", "::1"};

// Whether an address leads to this machine: what is said to it goes to nobody else.
bool isOnThisMachine(const std::string& url);
