#pragma once

#include <string>

// Tells that a message with these words will be logged. A test fails when an error is logged that it hasn't
// expected, and when an expected message doesn't come.
void expectLog(std::string words);
