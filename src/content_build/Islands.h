#pragma once

#include "data/Json.h"
#include "files/Files.h"

#include <map>

// Makes the templates of the islands' regions, of their things and of each look that these can have from the short rows
// of content/islands. What may stand there is told in the README beside them. A template that is there already stays.
void addIslands(const Path& content, std::map<std::string, Json>& templates);
