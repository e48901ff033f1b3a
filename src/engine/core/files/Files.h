#pragma once

#include "data/Bytes.h"

#include <filesystem>
#include <functional>
#include <optional>

using Path = std::filesystem::path;

bool isThere(const Path& path);  // and can be reached

// None when there is no such file or it can't be read even after some tries; the second case is logged.
std::optional<Bytes> readFile(const Path& path);
std::optional<std::string> readTextFile(const Path& path);
// None only when there is no such file; one that can't be read throws DataError. For what is written anew when it is
// missing: a disk that fails for a moment must not cost the player what lies there.
std::optional<Bytes> readFileOrThrow(const Path& path);
std::optional<std::string> readTextFileOrThrow(const Path& path);

// Whether a new content has to reach the disk before the call returns. What is saved at every turn can't wait for that:
// it is safe from a program that stops at once, and from a loss of power some milliseconds later.
enum class Flush { now, bySystem };

// Writes beside the file, flushes, and renames over it: whenever the program stops, the old or the new content is
// there, whole. False, logged, and the old file untouched when anything fails.
bool replaceFile(const Path& path, std::span<const std::uint8_t> content, Flush flush = Flush::now);
bool replaceFile(const Path& path, std::string_view content);

// Gives a file that is of no use another name, so that nothing writes over it: somebody may still want to save what is
// in it. The first nine of a name are kept.
void setAside(const Path& path);

// Deletes a file or a folder with all that is in it. Nothing there is no fault.
bool removeAll(const Path& path);

// Whether `inner`, taken as a path below `folder`, stays below it: a name from outside is not to leave its folder.
bool staysInside(const Path& folder, const Path& inner);

// Tests stop a save after each of its file operations by throwing from here. Called with the operation's name, and with
// "failed read" before a read is tried again.
void watchFileOperations(std::function<void(std::string_view)> watcher);

// Where the program's built-in texts lie, and the text resource of this name ("Language/Ru Text"): none when missing.
void setResourceFolder(Path folder);
std::optional<std::string> readResource(std::string_view name);
