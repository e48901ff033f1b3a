/*
 * Compares the published zip with the drawn levels, by their count and by the tenth level, and
 * tries how a level is found by the zip's path, a colon and a number or name.
 */
#include "LevelFiles.h"
#include "OwnFolders.h"
#include "text/Text.h"

#include <gmock/gmock.h>

// The zip with the players' levels must have the same levels at the same numbers as the drawn pictures of
// the levels.
TEST(LevelFiles, PublishedLevelsAreThoseThatWereDrawn) {
    const Path drawn = contentFolder() / "levels";
    const std::string zip = programFolder() / "content/levels.zip";
    const std::vector<std::string> listed = splitLines(readTextFile(drawn / "LevelsDescriptor.txt").value());
    const std::vector<PublishedLevel> levels = publishedLevels(zip);
    EXPECT_EQ(std::ranges::count(levels, 0, &PublishedLevel::type), std::ssize(listed));
    const PublishedLevel tenth = publishedLevelNamed(zip + ":10").value();
    EXPECT_EQ(tenth.number, 10);
    // Level numbers count from 1 and the list from 0, so level 10 is listed[9]. Both are compared
    // as read levels, not as text.
    EXPECT_EQ(readLevelText(tenth.text, tenth.name).ToJson(),
        readLevelText(readTextFile(drawn / (listed[9] + ".level")).value(), listed[9]).ToJson());
    const auto ofArena = std::ranges::find(levels, 1, &PublishedLevel::type);
    EXPECT_EQ(publishedLevelNamed(zip + ":" + ofArena->name).value().text, ofArena->text);
    // A word without a zip gives nothing, but a zip with an unknown number, or with none, throws.
    EXPECT_FALSE(publishedLevelNamed("crab"));
    for (const std::string& which : {zip + ":9999", zip})
        EXPECT_THROW((void)publishedLevelNamed(which), DataError) << which;
}
