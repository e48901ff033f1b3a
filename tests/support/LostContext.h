#pragma once

#include "render/Window.h"

#include <SDL.h>

// Takes a window's graphics context and gives it another one, as phones do to a program in the background.
inline void loseContext(Window& window) {
    const SDL_GLContext lost = SDL_GL_GetCurrentContext();
    SDL_GL_CreateContext(SDL_GL_GetCurrentWindow());
    SDL_GL_DeleteContext(lost);
    window.takeNewContext();
}
