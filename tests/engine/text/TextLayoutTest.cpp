#include "text/TextLayout.h"
#include "text/Text.h"

#include <gmock/gmock.h>

namespace {

class TextLayoutTest : public testing::Test {
protected:
    [[nodiscard]] ShapedText shape(std::string_view text) const { return {font, text}; }
    [[nodiscard]] static std::string linesOf(const ShapedText& text, const TextLayout& layout) {
        std::string result;
        for (const TextLayout::Line& line : layout.lines) {
            const auto& clusters = text.clusters();
            for (std::uint32_t i = line.first; i < line.end; ++i)
                if (!(clusters[i].blank && i + 1 == line.end))
                    result += toUtf8(text.characters().substr(clusters[i].character, 1));
            result += line.dots ? "…|" : "|";
        }
        result.pop_back();
        return result;
    }
    Asset<Font> font = installedFont();
    TextStyle style{.size = 10};
};

// The box is as wide as the text `widest`.
TEST_F(TextLayoutTest, BreaksWhereTheScriptAllowsIt) {
    struct Case {
        const char *widest, *text, *lines;
    };
    for (const auto& [widest, text, lines] : {
             Case{"three four", "one two three four", "one two|three four"},
             Case{"Leave", "Leave the\nlevel?", "Leave|the|level?"},
             Case{"one", "one  two", "one |two"},
             Case{"extra-", "extra-long", "extra-|long"},
             Case{"abcd", "abcdefg h", "abcd|efg h"},
             Case{"一二三", "一二三四五", "一二三|四五"},
             Case{"Encore un", "Encore un !", "Encore|un !"},
             Case{"一二三", "一二三。四五", "一二|三。|四五"},  // a full stop doesn't begin a line
             Case{"一二三四五六七八", "一二三四五六七八九", "一二三四五|六七八九"},
             Case{"島に必要なものは、ここをタッ", "島に必要なものは、ここをタップ。",
                 "島に必要なものは、|ここをタップ。"},
             Case{"ライフをお願", "ライフをお願い", "ライフを|お願い"},
             Case{"おばあちゃん", "おばあちゃんの缶", "おばあちゃん|の缶"},
             Case{"還差 12 顆星星", "現在還差 12 顆星星", "現在還差|12 顆星星"},
             Case{"You still have 5", "You still have 5 moves", "You still have|5 moves"},
             Case{"one two", "one two – three", "one|two –|three"},  // a dash doesn't begin a line either
             Case{"one two three", "one two three four", "one two|three four"},
             Case{"一二三", "一二「三四」", "一二|「三|四」"},
             Case{"one 一二", "one 一二三", "one 一|二三"},
             Case{"한국어", "한국어 텍스트", "한국어|텍스트"},
             Case{"Привет", "Привет мир", "Привет|мир"},
             Case{"уровень с двойными", "уровень с двойными бомбами", "уровень с двойными|бомбами"},
             Case{"a", "a\n\nb\n", "a||b|"},
         }) {
        const ShapedText shaped = shape(text);
        const float width = preferredSize(shape(widest), style).x;
        EXPECT_EQ(linesOf(shaped, TextLayout::of(shaped, style, {width, 1000})), lines) << text;
    }
}

TEST_F(TextLayoutTest, ATypedApostropheIsDrawnAsOne) {
    for (const auto& [typed, drawn] : {std::pair("Let's", "Let’s"), {"Un po' più", "Un po’ più"},
             {"l'île d'été'", "l’île d’été’"}, {"5' 'a", "5' 'a"}, {"об'єкт", "об'єкт"}})
        EXPECT_EQ(toUtf8(shape(typed).characters()), drawn);
}

TEST_F(TextLayoutTest, WhatNobodyCanWriteIsThreeDots) {
    const ShapedText text = shape("a\u0378\u0379b"), dots = shape("a…b");
    EXPECT_NEAR(preferredSize(text, style).x, preferredSize(dots, style).x, 1);
    EXPECT_EQ(text.clusters().size(), 4u);
    const ShapedText marked = shape("a\u0353\u0354b"), plain = shape("ab");
    EXPECT_NEAR(preferredSize(marked, style).x, preferredSize(plain, style).x, 1)
        << "marks alone are left out";
}

TEST_F(TextLayoutTest, ShrinksOnlyAsFarAsItMustAndThenCuts) {
    const ShapedText text = shape("Leave the level now");
    const glm::vec2 natural = preferredSize(text, {.size = 40});
    TextStyle fitting{.size = 40, .wrap = false, .leastSize = 20};
    EXPECT_EQ(TextLayout::of(text, fitting, natural).size, 40);
    const TextLayout shrunk = TextLayout::of(text, fitting, {natural.x * 0.75f, 100});
    EXPECT_NEAR(shrunk.size, 30, 0.3);
    EXPECT_LE(shrunk.extent.x, natural.x * 0.75f);
    EXPECT_EQ(TextLayout::of(text, fitting, {10, 10}).size, 20);
    fitting.dots = true;
    const TextLayout cut = TextLayout::of(text, fitting, {natural.x * 0.25f, 100});
    EXPECT_LE(cut.extent.x, natural.x * 0.25f);
    EXPECT_THAT(linesOf(text, cut), testing::StartsWith("Leave"));
    EXPECT_THAT(linesOf(text, cut), testing::EndsWith("…"));
    // If more lines fit, the letters stay larger than on one line, and no word is torn.
    fitting.wrap = true;
    const TextLayout wrapped = TextLayout::of(text, fitting, {natural.x * 0.6f, natural.y * 2});
    EXPECT_EQ(linesOf(text, wrapped), "Leave the|level now");
    EXPECT_GT(wrapped.size, 35);
}

// Names of tabs and buttons are often one word in Katakana, which shouldn't be broken.
TEST_F(TextLayoutTest, AWordInKatakanaShrinksAndStaysWhole) {
    const ShapedText text = shape("ランキング");
    const TextStyle fitting{.size = 40, .leastSize = 20};
    const glm::vec2 natural = preferredSize(text, fitting);
    const TextLayout layout = TextLayout::of(text, fitting, {natural.x * 0.75f, natural.y * 2});
    EXPECT_EQ(linesOf(text, layout), "ランキング");
    EXPECT_NEAR(layout.size, 30, 0.3);
}

TEST_F(TextLayoutTest, JapaneseRatherShrinksALittleThanTearsAPhrase) {
    font = font->forLanguage("ja");
    const ShapedText text = shape("ベンチは桟橋になった。わたしは立つ。");
    const TextStyle fitting{.size = 40, .leastSize = 20};
    const glm::vec2 whole = preferredSize(shape("ベンチは桟橋になった。"), fitting);
    const TextLayout shrunk = TextLayout::of(text, fitting, {whole.x * 0.9f, whole.y * 2});
    EXPECT_EQ(linesOf(text, shrunk), "ベンチは桟橋になった。|わたしは立つ。");
    EXPECT_NEAR(shrunk.size, 36, 0.6);
    EXPECT_EQ(TextLayout::of(text, fitting, {whole.x * 0.75f, whole.y * 3}).size, 40) << "much too small";
}

TEST_F(TextLayoutTest, AlignmentsPlaceTheLinesInTheirBox) {
    const ShapedText text = shape("Ab");
    const glm::vec2 size = preferredSize(text, style), box{100, 60};
    for (const EnumEntry<Alignment>& entry : enumEntries(Alignment{})) {
        style.alignment = entry.value;
        const TextLayout layout = TextLayout::of(text, style, box);
        const int place = static_cast<int>(entry.value);
        const glm::vec2 low = layout.lines[0].at - glm::vec2(0, font->descent() * style.size);
        EXPECT_NEAR(low.x, (box.x - size.x) * static_cast<float>(place % 3) / 2, 0.01) << entry.name;
        EXPECT_NEAR(low.y, (box.y - size.y) * static_cast<float>(2 - place / 3) / 2, 0.01) << entry.name;
    }
}

TEST_F(TextLayoutTest, MarksColourWhatStandsBetweenThem) {
    const ShapedText text = shape("a<color=#ff0000>b<color=#00ff00>c</color></color>d</color><color=red>");
    // Tags that colour nothing are shown as text.
    EXPECT_EQ(toUtf8(text.characters()), "abcd</color><color=red>");
    const Colour own{0, 0, 0, 1};
    EXPECT_EQ(text.colour(text.clusters()[0], own), own);
    EXPECT_EQ(text.colour(text.clusters()[1], own), (Colour{1, 0, 0, 1}));
    EXPECT_EQ(text.colour(text.clusters()[2], own), (Colour{0, 1, 0, 1}));
    EXPECT_EQ(text.colour(text.clusters()[3], own), own);
    const ShapedText plain(font, "<color=#fff>", ShapedText::Marks::asText);
    EXPECT_EQ(toUtf8(plain.characters()), "<color=#fff>");
}

TEST_F(TextLayoutTest, CaretAndPointerFindTheSamePlaces) {
    const ShapedText text = shape("one two\nthree 四五\n");
    style.alignment = Alignment::upperLeft;
    const TextLayout layout = TextLayout::of(text, style, {45, 200});
    for (std::size_t i = 0; i <= text.characters().size(); ++i) {
        const glm::vec2 caret = layout.caret(text, i);
        EXPECT_EQ(layout.characterAt(text, caret + glm::vec2(0.1f, 1)), i) << i;
    }
    EXPECT_EQ(layout.caret(text, 0).x, 0);
    EXPECT_LT(layout.caret(text, 8).y, layout.caret(text, 7).y);
    // The caret behind the last character is in a line of its own, which is empty.
    EXPECT_LT(layout.caret(text, text.characters().size()).y, layout.caret(text, 8).y);
}

// Players' names come in many scripts, and each looks the same whatever was shown before it.
TEST_F(TextLayoutTest, ALetterHasItsTypefaceWhateverOtherLettersNeeded) {
    const auto typefaceOfStarAfter = [](char32_t before) {
        const Font fresh({Typeface::open(Path("/usr/share/fonts/truetype/comfortaa/Comfortaa-Bold.ttf"))});
        EXPECT_NE(fresh.faceFor(before), 0u) << "an installed font has it";
        return &fresh.face(fresh.faceFor(U'★'));
    };
    EXPECT_EQ(typefaceOfStarAfter(U'ع'), typefaceOfStarAfter(U'★'));
}

TEST_F(TextLayoutTest, ABrokenFontSaysSo) {
    EXPECT_THROW(Typeface::open(Bytes(100, 7), "fonts/Broken"), DataError);
    EXPECT_THROW(Typeface::open(Path("/nowhere.ttf")), DataError);
    const ShapedText none(nullptr, "text");
    EXPECT_TRUE(TextLayout::of(none, style, {10, 10}).lines.empty());
}

}  // namespace
