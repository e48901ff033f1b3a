#pragma once

#include "data/Json.h"
#include "files/Files.h"

#include <map>

// The people of content/drawings/people, put together as poses.json and clips.json there say.
struct People {
    std::map<std::string, Json> templates;  // sources like those in content/templates
    std::map<std::string, Json> clips;      // by key
};
People readPeople(const Path& content, const Path& cache);
