#pragma once

#include "device/LinkAnswer.h"
#include "files/Files.h"

#include <string>

// What a program does on a desktop outside its window.
[[nodiscard]] bool hasDisplay();
[[nodiscard]] Path playersFiles(const std::string& program);  // the system's folder for the program's files
void makeWritable(const Path& folder);  // throws when it can't; the message says what the player can do
// Writes all later log messages into this file, and a line if the program crashes. The file begins anew; the
// one of the run before becomes "log-before.txt", since whoever asks for help has often started once more.
void logInto(const Path& file);
void showMessage(const std::string& title, const std::string& text);  // also before there is a window
void bringWindowToFront();               // where the system doesn't allow that, the window asks for attention
void copyText(const std::string& text);  // for the player to paste elsewhere
// Opens a web or mail address in the program that the desktop has for it. Some desktops answer only when that
// program is closed.
LinkAnswer openOnDesktop(const std::string& url);
