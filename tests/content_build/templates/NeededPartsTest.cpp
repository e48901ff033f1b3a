#include "templates/NeededParts.h"

#include "OwnFolders.h"
#include "text/Text.h"

#include <gtest/gtest.h>

#include <regex>
#include <set>

namespace {

// The content build can only check what its table names. This test looks for what code takes.
TEST(NeededParts, AreThoseThatCodeTakes) {
    std::set<std::string> listed;
    for (const NeededParts& row : neededParts())
        for (const std::string& part : split(row.parts, ' ')) listed.insert(part);
    const std::regex taken(
        R"re((?:\.|->)need(?:<[\w:]+>)?\(\s*(?:[^"();]*\?\s*)?"([^"]+)"(?:\s*:\s*"([^"]+)")?)re");
    std::set<std::string> found;
    for (const char* layer : {"game", "framework"})
        for (const auto& file :
            std::filesystem::recursive_directory_iterator(contentFolder() / "../src" / layer)) {
            if (file.path().extension() != ".cpp" && file.path().extension() != ".h") continue;
            const std::string code = *readTextFile(file.path());
            for (std::sregex_iterator each(code.begin(), code.end(), taken), end; each != end; ++each)
                for (const std::size_t place : {1, 2})
                    if ((*each)[place].matched) {
                        found.insert((*each)[place].str());
                        EXPECT_TRUE(listed.contains((*each)[place].str()))
                            << file.path() << " needs '" << (*each)[place]
                            << "': name it in NeededParts.cpp with its template";
                    }
        }
    EXPECT_GT(found.size(), 30u);
}

}  // namespace
