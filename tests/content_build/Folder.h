#pragma once

#include "OwnFolders.h"
#include "TemporaryFolder.h"
#include "files/Files.h"

#include <initializer_list>

// A small content folder for a test. It has the files that every content folder needs, and those that the
// test adds. The test's drawings are in drawings/dots/__init__.py, and can use the functions that the game's
// drawings use.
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

// The message of the exception that a call throws; empty if it throws none.
template <class Call>
std::string faultOf(Call&& call) {
    try {
        call();
        return "";
    } catch (const std::exception& error) {
        return error.what();
    }
}
