#pragma once

#include "data/Json.h"
#include "files/Files.h"

#include <map>

// Reads content/templates. Returns every template by its key ("Assets/Bundles/popup/Quit") in the form for
// the game, together with all that it extends. The README there explains the sources. `sources` are further
// ones that the build has made itself.
//
// Throws a DataError that names the file and the object.
std::map<std::string, Json> readTemplates(const Path& content, std::map<std::string, Json> sources = {});
