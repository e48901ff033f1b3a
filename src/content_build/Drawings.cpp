#include "Drawings.h"

#include "Programs.h"
#include "Sources.h"
#include "data/Digest.h"
#include "text/Text.h"

namespace {

// Of all that decides what is drawn.
std::string digestOf(const Path& content, const std::string& names) {
    std::set<Path> files{content / "palette.json"};
    for (const auto& entry : std::filesystem::recursive_directory_iterator(content / "drawings"))
        if (entry.path().extension() == ".py" || entry.path().extension() == ".json")
            files.insert(entry.path());
    std::string all = names;
    for (const Path& file : files) all += file.string() + '\n' + readTextFile(file).value_or("");
    return toHex(md5(bytesOf(all)));
}

}  // namespace

std::map<std::string, Drawing> readDrawings(
    const Path& content, const Path& cache, const std::set<std::string>& names) {
    std::string list;
    for (const std::string& name : names) list += name + '\n';
    const std::string digest = digestOf(content, list);
    const Path drawn = cache / (digest + ".drawings");
    if (!std::filesystem::exists(drawn)) {
        const Path asked = cache / (digest + ".names"), beside = cache / (digest + "_new.drawings");
        replaceFile(asked, list);
        runProgram({"env", "PYTHONPYCACHEPREFIX=" + (cache / "python").string(), "python3",
                       content / "drawings/draw.py", "build", asked, beside},
            "drawings");
        std::filesystem::rename(beside, drawn);
        std::filesystem::remove(asked);
    }

    std::map<std::string, Drawing> drawings;
    const Json sizes = readJsonFile(content / "drawings/sizes.json"), rows = readJsonFile(drawn);
    const RecordReader reader{RecordStyle(), "drawings"};
    for (const auto& [name, row] : rows.items()) {
        Drawing& drawing = drawings[name];
        reader.at(name).read(row, drawing);
        for (const auto& [pattern, size] : sizes.items())
            if (fitsPattern(name, pattern)) reader.at(pattern).read(size, drawing);
    }
    return drawings;
}
