#pragma once

#include <string>

// A test fails when an error is logged in it, unless it has said before that a message with these words will come.
// One that is expected and doesn't come fails the test as well.
void expectLog(std::string words);
