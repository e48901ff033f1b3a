#include "Languages.h"

#include "Folder.h"
#include "OwnFolders.h"
#include "text/Text.h"

#include <gtest/gtest.h>

#include <regex>

namespace {

// The content build checks only the texts of templates. This test looks for texts in the code.
TEST(Languages, HaveWhatCodeSaysToPlayers) {
    const Languages languages(contentFolder());
    const std::regex said(
        R"re((?:L::t|ShowFlyingMessage)\(\s*(?:[^"();]*\?\s*)?"([^"]+)"(?:\s*:\s*"([^"]+)")?)re");
    int seen = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator(contentFolder() / "../src/game")) {
        if (file.path().extension() != ".cpp") continue;
        const std::string code =
            std::regex_replace(*readTextFile(file.path()), std::regex(R"("\s*\n\s*")"), "");
        for (std::sregex_iterator found(code.begin(), code.end(), said), end; found != end; ++found)
            for (const std::size_t place : {1, 2}) {
                if (!(*found)[place].matched) continue;
                const std::string text = replaceEach((*found)[place].str(), "\\n", "\n");
                EXPECT_EQ(languages.lacking(text) + languages.untranslated(text), "")
                    << file.path() << ": " << text;
                ++seen;
            }
    }
    EXPECT_GT(seen, 30);
}

TEST(Languages, AllTablesNameTheTextsOwnColumnAlike) {
    const ContentFolder folder{
        {"language/a.tsv", "Text\tRu Text\n"}, {"language/b.tsv", "English\tRu Text\n"}};
    EXPECT_NE(faultOf([&] { Languages(folder.content()); }).find("its first column is"), std::string::npos);
}

}  // namespace
