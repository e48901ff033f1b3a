#pragma once

#include "data/Record.h"
#include "files/Files.h"

#include <set>

// Helpers for all parts of the content build: to read what people write, and to keep what is made of it.

Json readJsonFile(const Path& file);  // throws DataError, also when it is missing

// Throws DataError when not all of it can be written: what is made from half a file would stay half for good.
void writeFile(const Path& file, std::span<const std::uint8_t> content);

// All texts of these files and folders, each after its name: what a piece of work is made from.
std::string textsOf(const std::vector<Path>& sources);
// The file in which the outcome of some work is kept. The same sources lead to the same place, from every
// checkout.
Path placeFor(std::string_view sources, std::string_view ending, const Path& cache);

// All texts that could be a key: what stands in quotes and has a slash.
std::set<std::string> namesIn(const Bytes& content);

std::vector<std::string> wordsOf(std::string_view line);  // what stands between blanks

// Whether a name fits a pattern in which `*` stands for any letters.
bool fitsPattern(std::string_view name, std::string_view pattern);

// Every member of the sets named in the key, with "{set}" replaced in key and texts.
std::vector<std::pair<std::string, FileMap<std::string, std::string>>> membersOf(const std::string& key,
    const FileMap<std::string, FileMap<std::string, FileMap<std::string, std::string>>>& sets);
