#include "People.h"

#include "Programs.h"
#include "Sources.h"

People readPeople(const Path& content, const Path& cache) {
    People people;
    const Path puppets = content / "drawings/people/puppet.py", made = cache / "people.json";
    if (!std::filesystem::exists(puppets)) return people;
    runProgram(
        {"env", "PYTHONPYCACHEPREFIX=" + (cache / "python").string(), "python3", puppets, "build", made},
        "people");
    const Json all = readJsonFile(made);
    for (const auto& [name, source] : all.at("templates").items())
        people.templates["Regions/metaResources/Characters/" + name] = source;
    for (const auto& [name, clip] : all.at("clips").items()) people.clips["Assets/characters/" + name] = clip;
    return people;
}
