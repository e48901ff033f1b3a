// Folders may include each other in one direction only: features, and the parts of other layers.

#include "OwnFolders.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <set>

namespace {

using Includes = std::map<std::string, std::set<std::string>>;  // by folder: the folders that it includes

// Removes folders that include no other folder of the list, again and again. The folders that stay
// include each other in a ring, or lead to a ring.
Includes ringsIn(Includes folders) {
    const auto leaves = [&](const auto& folder) {
        return std::ranges::none_of(
            folder.second, [&](const auto& other) { return folders.contains(other); });
    };
    for (auto leaf = folders.begin(); (leaf = std::ranges::find_if(folders, leaves)) != folders.end();)
        folders.erase(leaf);
    return folders;
}

Includes includesIn(const std::filesystem::path& layer) {
    Includes folders;
    for (const auto& file : std::filesystem::recursive_directory_iterator(layer)) {
        const std::string folder = *file.path().lexically_relative(layer).begin();
        std::ifstream lines(file.path());
        for (std::string line; file.is_regular_file() && std::getline(lines, line);) {
            if (!line.starts_with("#include \"")) continue;
            const std::filesystem::path other = line.substr(10, line.rfind('"') - 10);
            if (other.has_parent_path() && *other.begin() != folder && exists(layer / other))
                folders[folder].insert(*other.begin());
        }
    }
    return folders;
}

TEST(FoldersTest, IncludeEachOtherWithoutRings) {
    const std::filesystem::path source = contentFolder().parent_path() / "src";
    for (const char* layer :
        {"engine/core", "engine", "board", "framework", "game", "editor", "content_build"}) {
        const Includes folders = includesIn(source / layer);
        EXPECT_GT(folders.size(), 1u) << layer;
        EXPECT_EQ(ringsIn(folders), Includes()) << layer;
    }
    EXPECT_EQ(ringsIn({{"a", {"b"}}, {"b", {"c"}}, {"c", {"b"}}, {"d", {}}}).size(), 3u);
}

}  // namespace
