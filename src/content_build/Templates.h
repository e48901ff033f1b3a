#pragma once

#include "data/Json.h"
#include "files/Files.h"

#include <map>

// Reads content/templates and gives every template by its key ("Assets/Bundles/popup/Quit"), as the
// game reads it: with what it extends filled in. The README there tells what sources may say.
// `sources` are those that the build has made itself.
//
// Throws a DataError that names the file and the object.
std::map<std::string, Json> readTemplates(const Path& content, std::map<std::string, Json> sources = {});
