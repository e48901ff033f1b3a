/*
 * Pins how templates are filled, numbers written and read, encodings converted and lines split.
 * Input that is broken never throws in these cases: a bad placeholder stays as it is, a bad byte
 * becomes U+FFFD, and a bad number gives no value.
 */
#include "text/Text.h"

#include <gmock/gmock.h>

namespace {

TEST(Text, FillsTemplatesAsTranslatorsWriteThem) {
    EXPECT_EQ(fillText("{0}:{1:00}", 1, 5), "1:05");
    // `{1,2:D2}` asks for a width of 2 and at least two digits, so 3 becomes 03.
    EXPECT_EQ(fillText("{0}:{1,2:D2}:{2,2:D2}", 12, 3, 4), "12:03:04");
    EXPECT_EQ(fillText("{1} of {0}", "many", "one"), "one of many");
    EXPECT_EQ(fillText("[{0,4}] [{0,-4}]", 7), "[   7] [7   ]");
    EXPECT_EQ(fillText("{0:N0} {1:F1} {1:0.##} {1:0.0}", 1234567, 2.5), "1,234,567 2.5 2.5 2.5");
    EXPECT_EQ(fillText("{0:#,0} {0:D3}", -1234), "-1,234 -1234");
    EXPECT_EQ(fillText("{2} {x} { {0", 1), "{2} {x} { {0");
    // A double can't hold this number exactly.
    EXPECT_EQ(fillText("{0}", std::int64_t{9'007'199'254'740'993}), "9007199254740993");
}

TEST(Text, KeepsThousandsApart) {
    // Grouping begins with five digits, and the sign doesn't count as one: -1234 stays together.
    const std::pair<std::int64_t, const char*> numbers[] = {{0, "0"}, {1234, "1234"}, {12345, "12 345"},
        {1234567, "1 234 567"}, {12'345'678'901, "12 345 678 901"}, {-1234, "-1234"}, {-123456, "-123 456"}};
    for (const auto& [number, text] : numbers) EXPECT_EQ(withThousands(number), text);
}

TEST(Text, ConvertsBetweenItsFormsAndMendsBrokenBytes) {
    const std::string text = "a\u00e9\u4e2d\U0001F600";
    EXPECT_EQ(toCodePoints(text), U"a\u00e9\u4e2d\U0001F600");
    // The first three characters take one unit each, the last one a surrogate pair.
    EXPECT_EQ(toUtf16(text).size(), 5u);
    EXPECT_EQ(toUtf8(toUtf16(text)), text);
    EXPECT_EQ(toUtf8(toCodePoints("x\xFF\xC3")), "x\uFFFD\uFFFD");
    EXPECT_EQ(toUtf8(toCodePoints("\xC0\x80")), "\uFFFD\uFFFD");
    // The literal is in two pieces because the hexadecimal escape would otherwise take in the `a`.
    // The lone first half of a pair is replaced, and the letter after it survives.
    EXPECT_EQ(toUtf8(std::u16string_view(u"\xD83D"
                                         u"a")),
        "\uFFFDa");
}

TEST(Text, TakesANumberOnlyWhole) {
    const std::pair<const char*, std::optional<double>> texts[] = {{" 2.5\r", 2.5}, {"+3", 3}, {"-.5", -0.5},
        {"1e2", 100}, {"2,5", {}}, {"2.5x", {}}, {"2.5 3", {}}, {"", {}}, {"x", {}}};
    for (const auto& [text, number] : texts) EXPECT_EQ(numberFrom<double>(text), number) << text;
    EXPECT_EQ(numberFrom<int>(" 25 "), 25);
    EXPECT_EQ(numberFrom<int>("2.5"), std::nullopt);
}

TEST(Text, Splits) {
    EXPECT_THAT(splitLines("a\r\nb\n\nc\n"), testing::ElementsAre("a", "b", "", "c"));
    EXPECT_THAT(split("a\t\tb", '\t'), testing::ElementsAre("a", "", "b"));
    EXPECT_EQ(replaceEach("a.b.c", ".", "--"), "a--b--c");
    EXPECT_EQ(trim(" \t x y\r\n"), "x y");
    // A word longer than 6 letters is cut, and its rest shares a line with the next word: abcdef,
    // ghijkl, then "m n".
    EXPECT_EQ(inShortLines("one two\n\nthr\u00e9e four.\nabcdefghijklm n", 6),
        "one\ntwo\n\nthr\u00e9e\nfour.\nabcdef\nghijkl\nm n");
}

}  // namespace
