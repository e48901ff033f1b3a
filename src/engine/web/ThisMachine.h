#pragma once

#include <string>

// What one calls the machine on which the program runs.
inline constexpr const char* thisMachine[] = {"localhost", "127.0.0.1", "::1"};

// What is said to such an address goes to nobody else.
bool isOnThisMachine(const std::string& url);
