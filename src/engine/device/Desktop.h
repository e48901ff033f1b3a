#pragma once

#include "files/Files.h"

#include <string>

// What a program does on a desktop outside its own picture.
[[nodiscard]] bool hasDisplay();
[[nodiscard]] Path playersFiles(const std::string& program);  // where the system has room for them
void makeWritable(const Path& folder);                        // throws what its player can do about it
void logInto(const Path& file);                               // all that is logged from now on, anew
void showMessage(const std::string& title, const std::string& text);  // also before there is a window
void bringWindowToFront();                                            // or asks for it, where windows may not
void copyText(const std::string& text);                               // for the player to paste elsewhere
