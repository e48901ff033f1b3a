#pragma once

#include <string>

// What a program does on a desktop outside its own picture.
void showMessage(const std::string& title, const std::string& text);  // also before there is a window
void bringWindowToFront();                                            // or asks for it, where windows may not
void copyText(const std::string& text);                               // for the player to paste elsewhere
