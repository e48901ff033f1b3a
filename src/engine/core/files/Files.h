#pragma once

#include "data/Bytes.h"

#include <filesystem>
#include <functional>
#include <optional>

using Path = std::filesystem::path;

bool isThere(const Path& path);  // false also where it can't be reached

// None when there is no such file or it can't be read even after some tries; the second case is logged.
std::optional<Bytes> readFile(const Path& path);
std::optional<std::string> readTextFile(const Path& path);
// Like readFile, but a file that is there and can't be read throws DataError. For files
// that are written anew when they are missing: a disk that fails for a moment must not cost
// the player what lies there.
std::optional<Bytes> readFileOrThrow(const Path& path);
std::optional<std::string> readTextFileOrThrow(const Path& path);

// Whether the new content has to reach the disk before the call returns. Files that are saved at
// every turn can't wait for that: `bySystem` keeps them safe when the program stops at once, and
// some milliseconds later also when the power is lost.
enum class Flush { now, bySystem };

// Writes beside the file, flushes, and renames over it: whenever the program stops, the
// old or the new content is there, whole. When anything fails, it is logged, the old file
// stays and the answer is false.
bool replaceFile(const Path& path, std::span<const std::uint8_t> content, Flush flush = Flush::now);
bool replaceFile(const Path& path, std::string_view content);

// Gives a file that is of no use another name, so that nothing writes over it: somebody may still
// want to save what is in it. Nine of a name are kept at most; a later one replaces the ninth.
void setAside(const Path& path);

// Deletes a file or a folder with all that is in it. True also when there was nothing.
bool removeAll(const Path& path);

// Whether `inner`, taken as a path below `folder`, stays below it: names from outside mustn't lead
// out of their folder.
bool staysInside(const Path& folder, const Path& inner);

// Calls `watcher` with the name of each file operation that is done, and with "failed read" before
// a read is tried again. Tests throw from it to stop a save in the middle.
void watchFileOperations(std::function<void(std::string_view)> watcher);

// The folder of the program's built-in texts, and the text of this name in it ("Language/Ru Text"):
// none when missing.
void setResourceFolder(Path folder);
std::optional<std::string> readResource(std::string_view name);
