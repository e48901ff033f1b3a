#pragma once

#include "files/Files.h"

// Like readTextFile, for a table of tab-separated cells that people keep in an editor or a spreadsheet.
// Leaves out what such programs add: a mark at the file's beginning, and quotation marks around cells. A line
// break within a cell is read as "\n" in two letters. Throws DataError if the file isn't UTF-8.
std::optional<std::string> readTableFile(const Path& file);
