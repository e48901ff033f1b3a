#pragma once

#include "OwnFolders.h"
#include "files/Files.h"
#include "support/TemporaryFolder.h"

#include <initializer_list>

// A small content folder: what every one has, and what the test adds. Its drawings are those that a test lists in
// drawings/dots/__init__.py, made by the functions of the real ones.
class ContentFolder {
public:
    ContentFolder(std::initializer_list<std::pair<const char*, std::string_view>> files) {
        add("palette.json", R"({"steps": ["light", "", "dark"], "sea": ["#aaffff", "#00ffff", "#006666"]})");
        add("packs.json", R"({"atlases": {"all": ["dots/*"]}, "packs": {"island.uab": ["island/*"]}})");
        for (const char* file : {"core.py", "draw.py", "measure.py", "shapes.py", "sources.py"})
            add(Path("drawings") / file, readTextFile(contentFolder() / "drawings" / file).value());
        add("drawings/frames.json", R"({"dots/round": [-6, -4, 12, 8]})");
        add("drawings/sizes.json", "{}");
        for (const auto& [name, text] : files) add(name, text);
    }
    void add(const Path& name, std::string_view text) const {
        std::filesystem::create_directories((content() / name).parent_path());
        replaceFile(content() / name, text);
    }
    [[nodiscard]] Path content() const { return m_folder / "content"; }
    [[nodiscard]] Path output() const { return m_folder / "output"; }

private:
    TemporaryFolder m_folder;
};

// What an exception says that the call leaves with; empty when it returns.
template <class Call>
std::string faultOf(Call&& call) {
    try {
        call();
        return "";
    } catch (const std::exception& error) {
        return error.what();
    }
}
