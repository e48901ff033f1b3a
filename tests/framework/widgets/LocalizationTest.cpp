/*
 * Writes small language files into a temporary folder and checks which text a LocalizationManager
 * finds for a key. A table of key hashes and one text file per language belong together by
 * position: the hash at place n names line n. The built-in files lie in one folder and a
 * downloaded pack in another, and the pack is asked first if its table fits its texts. Managers
 * read the files when they are made, so the tests change the files first and then make a new one.
 */
#include "TemporaryFolder.h"
#include "support/ExpectLog.h"

#include "data/Digest.h"
#include "widgets/LocalizationManager.h"

#include <gmock/gmock.h>

#include <map>

namespace {

// Built-in language files of two keys, as the content build writes them.
class LocalizationTest : public testing::Test {
protected:
    void SetUp() override {
        write({{"Play", {"Играть", "Jouer"}}, {"Lives<br>{0}", {"Жизни<br>{0}", ""}}});
        // The resource folder is one setting for the whole program, so TearDown has to put it back
        // for the tests that follow.
        setResourceFolder(folder.path());
    }
    void TearDown() override { setResourceFolder("resources"); }

    using TextsByKey = std::map<std::string, std::pair<std::string, std::string>>;
    void write(const TextsByKey& texts) const {
        // The keys are sorted by signed hash, since the table and all the text files must have the
        // same order. A negative hash therefore comes before a positive one.
        std::map<std::int32_t, std::pair<std::string, std::string>> sorted;
        for (const auto& [key, lines] : texts)
            sorted[static_cast<std::int32_t>(murmur3(bytesOf(key), 564))] = lines;
        ByteWriter table;
        std::string russian, french;
        for (const auto& [hash, lines] : sorted) {
            table.i32(hash);
            // The two languages end their lines differently, so reading has to cope with both.
            russian += lines.first + "\r\n";
            french += lines.second + "\n";
        }
        std::filesystem::create_directories(folder / "Language");
        replaceFile(folder / "Language/LocalizationHash", table.written());
        replaceFile(folder / "Language/Ru Text", russian);
        replaceFile(folder / "Language/Fr Text", french);
    }
    // Writes texts and their table of keys as a downloaded pack leaves them. The pack has other keys than the
    // program, so its table differs from the program's.
    void download(const TextsByKey& texts) {
        // The pack is first written over the built-in files and copied from there. SetUp at the
        // end restores the program's own two keys.
        write(texts);
        const Path downloaded = folder / "none/Assets/Resources/Language";
        std::filesystem::create_directories(downloaded);
        replaceFile(
            downloaded / "LocalizationHash.bytes", readFile(folder / "Language/LocalizationHash").value());
        std::string french = readTextFile(folder / "Language/Fr Text").value();
        // Downloaded texts are stored with each byte changed by this XOR, while the table is
        // copied as it is.
        for (char& c : french) c = static_cast<char>(c ^ 0x5A);
        replaceFile(downloaded / "Fr Text.txt", french);
        SetUp();
    }
    LocalizationManager::Sources sources(SystemLanguage device) const {
        return {
            folder.path(), folder / "none", device, [](std::string_view) {
                return R"([{"englishTime":"minute","russianTimeAlt2":"минуты","russianTimeAlt3":"минута"}])";
            }};
    }
    TemporaryFolder folder;
};

TEST_F(LocalizationTest, ShowsTheKeyWhereThereIsNoTranslation) {
    const LocalizationManager russian(sources(SystemLanguage::Russian));
    EXPECT_EQ(L::t("Play"), "Играть");
    EXPECT_EQ(L::t("Lives<br>{0}"), "Жизни\n{0}");
    EXPECT_EQ(L::t("Never<br>seen"), "Never\nseen");
    const LocalizationManager french(sources(SystemLanguage::French));
    EXPECT_EQ(L::t("Play"), "Играть");  // `L::t` still asks the first manager
    // An empty line means that there is no translation yet: the key itself is shown, with its <br>
    // turned into a line break.
    EXPECT_EQ(french.GetLocalizationText("Lives<br>{0}"), "Lives\n{0}");
    EXPECT_FALSE(french.IsLocalized("Lives<br>{0}"));
}

// A server has the same pack for programs of all versions. So the pack's texts may not fit the program's
// table of keys.
TEST_F(LocalizationTest, TextsAndTheirTableComeFromOnePlace) {
    // A new manager for each question makes sure that the files are read again after every change.
    const auto saysOf = [&](std::string_view text) {
        return LocalizationManager(sources(SystemLanguage::French)).GetLocalizationText(text);
    };
    download({{"A", {"", "Un"}}, {"B", {"", "Deux"}}, {"Play", {"", "Joue"}}, {"Z", {"", "Zut"}}});
    EXPECT_EQ(saysOf("Play"), "Joue");
    EXPECT_EQ(saysOf("Z"), "Zut");
    const Path downloaded = folder / "none/Assets/Resources/Language";
    const Bytes table = readFile(downloaded / "LocalizationHash.bytes").value();
    // Eight bytes hold two hashes, but the pack has four lines. A table that doesn't fit makes the
    // manager leave the pack's texts alone and use the built-in ones.
    replaceFile(downloaded / "LocalizationHash.bytes", std::span(table).first(8));
    EXPECT_EQ(saysOf("Play"), "Jouer") << "a table that was made with other lines";
    removeAll(downloaded / "LocalizationHash.bytes");
    EXPECT_EQ(saysOf("Play"), "Jouer") << "none at all";
    download({{"B", {"", "Deux"}}});
    EXPECT_EQ(saysOf("Play"), "Jouer") << "another version says it in other words";
    EXPECT_EQ(saysOf("B"), "Deux");
}

// English has lines only for texts that players read in better words than those of the code.
TEST_F(LocalizationTest, BetterEnglishCanBeTakenBack) {
    const auto saysPlayIn = [&](SystemLanguage language) {
        return LocalizationManager(sources(language)).GetLocalizationText("Play");
    };
    // The order of the lines depends on the hashes. With the same word in both lines the test
    // needn't know which one belongs to "Play".
    replaceFile(folder / "Language/Text", "Begin\nBegin\n");
    EXPECT_EQ(saysPlayIn(SystemLanguage::English), "Begin");
    download({{"Play", {"", ""}}});
    // The pack's English file is a single empty line. In English that takes back the built-in
    // "Begin" and shows the key, but in French an empty line falls back to the built-in text.
    replaceFile(folder / "none/Assets/Resources/Language/Text.txt", std::string(1, '\n' ^ 0x5A));
    EXPECT_EQ(saysPlayIn(SystemLanguage::English), "Play");
    EXPECT_EQ(saysPlayIn(SystemLanguage::French), "Jouer") << "it only isn't translated yet";
}

TEST_F(LocalizationTest, RemembersTheChosenLanguage) {
    int changes = 0;
    {
        LocalizationManager manager(sources(SystemLanguage::Unknown));
        EXPECT_EQ(manager.CurrentLanguage(), "Text");
        manager.OnLanguageChanged.connect([&] { ++changes; });
        manager.SetCurrentLanguage(10);
        // Neither this unknown number nor the 10 before it raises the signal. Only the change to
        // 14, which is French, does.
        manager.SetCurrentLanguage(999);
        EXPECT_EQ(changes, 0);
        manager.SetCurrentLanguage(14);
        EXPECT_EQ(manager.GetLocalizationText("Play"), "Jouer");
    }
    EXPECT_EQ(changes, 1);
    // The choice was saved by the first manager and outweighs the Russian device.
    EXPECT_EQ(LocalizationManager(sources(SystemLanguage::Russian)).GetCurrentSystemLanguage(), 14);
    replaceFile(folder / "language.dat", std::string_view("\x12\0\0\0", 4));  // a language that we don't have
    EXPECT_EQ(LocalizationManager(sources(SystemLanguage::Russian)).CurrentLanguage(), "Text");
    // One byte is too short for the four-byte number in this file. The manager logs it and uses
    // English, not the language of the device.
    replaceFile(folder / "language.dat", "x");
    expectLog("Failed to load Language from file");
    EXPECT_EQ(LocalizationManager(sources(SystemLanguage::Russian)).CurrentLanguage(), "Text");
}

TEST_F(LocalizationTest, CountsTimeInRussian) {
    const LocalizationManager russian(sources(SystemLanguage::Russian));
    // The last digits choose the form, and the sign doesn't matter: 1, 21 and 101 take one form, 2
    // to 4 and 22 another. Numbers ending in 11 to 14 belong to neither, so 111 is not like 1.
    // Where the table has no form, the unit comes back as it was passed.
    for (const int count : {1, 21, -1, 101})
        EXPECT_EQ(russian.ParseTimeUnitsString(count, "minute"), "минута") << count;
    for (const int count : {2, 3, 4, 22, 104})
        EXPECT_EQ(russian.ParseTimeUnitsString(count, "minutes"), "минуты") << count;
    for (const int count : {0, 5, 11, 12, 14, 111, 25})
        EXPECT_EQ(russian.ParseTimeUnitsString(count, "minutes"), "minutes") << count;
    EXPECT_EQ(russian.ParseTimeUnitsString(1, "hour"), "hour");
}

TEST(DecimalLiteralFormat, ShortensThousandsAndMillions) {
    // The unit is chosen before rounding, so 999999 becomes "1000K " and not a million. Shortened
    // numbers end in a space, and negative ones are left whole.
    for (const auto& [value, text] : std::map<int, std::string>{{999, "999"}, {1000, "1K "}, {1500, "1.5K "},
             {1550, "1.6K "}, {999'999, "1000K "}, {2'340'000, "2.3M "}, {-5000, "-5000"}})
        EXPECT_EQ(TextUtils::DecimalLiteralFormat(value), text);
}

}  // namespace
