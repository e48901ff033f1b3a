#pragma once

#include "files/Files.h"

#include <map>

// The translations in content/language as the game reads them, by their names among the built-in texts.
//
// They are written in sheets (.tsv) whose first line names the columns: the English text, then each language. The files
// of all languages have their lines in one order, that of the texts' hashes, which is a file as well.
std::map<Path, Bytes> buildLanguages(const Path& content);
