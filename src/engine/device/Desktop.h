#pragma once

#include "files/Files.h"

#include <string>

// What a program does on a desktop outside its own picture.
[[nodiscard]] bool hasDisplay();
[[nodiscard]] Path playersFiles(const std::string& program);  // where the system has room for them
void makeWritable(const Path& folder);  // throws when it can't, with what the player can do about it
void logInto(const Path& file);         // begins the file anew, for all that is logged from now on
void showMessage(const std::string& title, const std::string& text);  // also before there is a window
void bringWindowToFront();               // where windows may not do that, it asks for attention
void copyText(const std::string& text);  // for the player to paste elsewhere
