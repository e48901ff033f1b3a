#pragma once

#include <string>

// The names of this machine.
inline constexpr const char* thisMachine[] = {"localhost", "127.0.0.1", "::1"};

// Whether an address leads to this machine, so that nobody else can read the requests.
bool isOnThisMachine(const std::string& url);
