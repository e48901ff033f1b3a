#include "input/ScreenKeyboard.h"

#include <SDL.h>

ScreenKeyboard::ScreenKeyboard() : covers(SDL_HasScreenKeyboardSupport() == SDL_TRUE) {}
