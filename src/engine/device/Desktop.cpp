#include "device/Desktop.h"

#include <SDL.h>

void showMessage(const std::string& title, const std::string& text) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_WARNING, title.c_str(), text.c_str(), nullptr);
}

void bringWindowToFront() {
    SDL_Window* const window = SDL_GL_GetCurrentWindow();
    if (!window) return;
    SDL_RestoreWindow(window);
    SDL_RaiseWindow(window);
    SDL_FlashWindow(window, SDL_FLASH_UNTIL_FOCUSED);
}

void copyText(const std::string& text) { SDL_SetClipboardText(text.c_str()); }
