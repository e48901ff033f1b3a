#pragma once

#include "data/Json.h"
#include "files/Files.h"

#include <map>

// The puppets of content/drawings/people, as people/poses.json and people/clips.json there put them together.
struct People {
    std::map<std::string, Json> templates;  // sources, as those of content/templates
    std::map<std::string, Json> clips;      // by key
};
People readPeople(const Path& content, const Path& cache);
