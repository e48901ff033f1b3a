#pragma once

#include "data/Record.h"
#include "files/Files.h"

#include <set>

// Functions for all parts of the content build: they read source files, and keep results for later builds.

Json readJsonFile(const Path& file);  // throws DataError, also when the file is missing

// Throws DataError if the file can't be written completely. Otherwise later builds would go on using
// half a file.
void writeFile(const Path& file, std::span<const std::uint8_t> content);

// Whether this is a file that people write for the game, with this ending if one is given. What editors and
// spreadsheets lay beside an open file is none: Emacs has a link there that leads nowhere, `.#quests.tsv`.
bool isContent(const std::filesystem::directory_entry& entry, std::string_view ending = {});

// The texts of all these files and folders, each after its name.
std::string textsOf(const std::vector<Path>& sources);
// The file in `cache` for a result that is made from these sources. The same sources give the same file in
// every checkout.
Path placeFor(std::string_view sources, std::string_view ending, const Path& cache);

// All texts that could be a key: texts in quotes that contain a slash.
std::set<std::string> namesIn(const Bytes& content);

std::vector<std::string> wordsOf(std::string_view line);  // the parts between blanks

// Whether a name fits a pattern in which `*` stands for any letters.
bool fitsPattern(std::string_view name, std::string_view pattern);

// A key with "{set}" in it stands for several entries: one for each member of that set. Returns the key of
// each entry, with the words to be replaced in its texts.
std::vector<std::pair<std::string, FileMap<std::string, std::string>>> membersOf(const std::string& key,
    const FileMap<std::string, FileMap<std::string, FileMap<std::string, std::string>>>& sets);
