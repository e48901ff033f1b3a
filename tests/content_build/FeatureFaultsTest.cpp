#include "FeatureFaults.h"

#include "Folder.h"
#include "Languages.h"
#include "packs/Pack.h"

#include <gmock/gmock.h>

using namespace testing;

TEST(PieceTexts, NameGoalsWithoutNameAndWordsWithoutTranslation) {
    const ContentFolder folder{{"language/game.tsv", "English\tRu\nAcorns\tЖёлуди\n"}};
    PackWriter writer;
    writer.add("Assets/Bundles/ItemsNamesAndTutorialText.json", "text",
        R"([{"pieceType": "ACORN_2", "InGameName": "Acorns", "Texts": ["Hit them twice."]}])");
    const auto faults = pieceTextFaults(*Pack::open(writer.finish(), "content"), Languages(folder.content()));
    const std::string file = "ItemsNamesAndTutorialText.json: ";
    EXPECT_THAT(faults, Contains(file + "'Hit them twice.' has no Ru in content/language"));
    EXPECT_THAT(faults, Contains(file + "no row names PINAPPLE, and levels may ask for it"));
    EXPECT_THAT(faults, Not(Contains(AnyOf(HasSubstr("ACORN"), HasSubstr("Acorns")))));
}
