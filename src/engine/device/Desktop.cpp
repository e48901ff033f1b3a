#include "device/Desktop.h"

#include "base/Log.h"
#include "text/Text.h"

#include <fmt/format.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <memory>
#include <stdexcept>

#include <SDL.h>

bool hasDisplay() {
    for (const char* name : {"DISPLAY", "WAYLAND_DISPLAY"})
        if (const char* value = std::getenv(name); value && *value) return true;
    return false;
}

Path playersFiles(const std::string& program) {
    const char* data = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    return (data && *data ? Path(data) : Path(home ? home : ".") / ".local/share") / program;
}

void makeWritable(const Path& folder) {
    constexpr std::uintmax_t leastRoom = 1 << 20;  // for the player's own files and the log
    std::error_code failed, unknown;
    std::filesystem::create_directories(folder, failed);
    if (!failed && access(folder.c_str(), W_OK) == 0 &&
        std::filesystem::space(folder, unknown).available >= leastRoom)
        return;
    throw std::runtime_error(fmt::format(
        "Nothing can be saved in {}. Please see whether the disk is full, and whether the folder is yours.",
        folder.string()));
}

void logInto(const Path& file) {
    addLogSink([log = std::make_shared<std::ofstream>(file)](
                   LogLevel, const std::string& message) { *log << message << std::endl; });
}

void showMessage(const std::string& title, const std::string& text) {
    // The text is broken into short lines, since the message box gets as wide as the longest one, even wider
    // than the screen.
    constexpr std::size_t line = 64;
    SDL_ShowSimpleMessageBox(
        SDL_MESSAGEBOX_WARNING, title.c_str(), inShortLines(text, line).c_str(), nullptr);
}

void bringWindowToFront() {
    SDL_Window* const window = SDL_GL_GetCurrentWindow();
    if (!window) return;
    SDL_RestoreWindow(window);
    SDL_RaiseWindow(window);
    SDL_FlashWindow(window, SDL_FLASH_UNTIL_FOCUSED);
}

void copyText(const std::string& text) { SDL_SetClipboardText(text.c_str()); }
