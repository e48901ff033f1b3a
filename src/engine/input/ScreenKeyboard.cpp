#include "input/ScreenKeyboard.h"

#include <SDL.h>

ScreenKeyboard::ScreenKeyboard() : covers(SDL_HasScreenKeyboardSupport() == SDL_TRUE) {}

bool ScreenKeyboard::wasPutAway() { return SDL_WasInit(SDL_INIT_VIDEO) != 0 && !SDL_IsTextInputActive(); }
