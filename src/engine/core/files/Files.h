#pragma once

#include "data/Bytes.h"

#include <filesystem>
#include <functional>
#include <optional>

using Path = std::filesystem::path;

bool isThere(const Path& path);  // false also where it can't be reached

// Reads a file. Returns none if there is no such file. If the file can't be read even after some tries, it
// also returns none, and logs this.
std::optional<Bytes> readFile(const Path& path);
std::optional<std::string> readTextFile(const Path& path);
// Like readFile, but throws DataError when the file is there and can't be read. For files that are written
// anew when they are missing: the player mustn't lose their content because a disk fails for a moment.
std::optional<Bytes> readFileOrThrow(const Path& path);
std::optional<std::string> readTextFileOrThrow(const Path& path);

// When new content gets to the disk. `now`: before the call returns. `bySystem`: some milliseconds later, for
// files that are saved too often to wait for the disk. A crash of the program can't harm them, but a loss of
// power in these milliseconds can lose the save.
enum class Flush { now, bySystem };

// Writes beside the file, flushes, and renames over it: whenever the program stops, the old or the new
// content is there, whole. When anything fails, it is logged, the old file stays and the answer is false.
bool replaceFile(const Path& path, std::span<const std::uint8_t> content, Flush flush = Flush::now);
bool replaceFile(const Path& path, std::string_view content);

// Gives a file that is of no use another name, so that nothing writes over it: somebody may still want to
// save what is in it. Nine of a name are kept at most; a later one replaces the ninth.
void setAside(const Path& path);

// Deletes a file or a folder with all that is in it. True also when there was nothing.
bool removeAll(const Path& path);

// Whether the path `inner`, taken from `folder` on, stays inside `folder`: names from outside mustn't
// lead elsewhere.
bool staysInside(const Path& folder, const Path& inner);

// Calls `watcher` with the name of each file operation that is done, and with "failed read" before a read is
// tried again. Tests throw from it to stop a save in the middle.
void watchFileOperations(std::function<void(std::string_view)> watcher);

// The program's built-in texts lie in this folder. `readResource` reads one by its name ("Language/Ru Text");
// none when it is missing.
void setResourceFolder(Path folder);
std::optional<std::string> readResource(std::string_view name);
