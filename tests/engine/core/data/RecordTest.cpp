/*
 * Turns JSON into structs and back through one table of fields per struct, which `readRecord` and
 * `writeRecord` share. `FullBasket` takes in the table of its base, and a `RecordStyle` changes
 * what is left out, how names are matched and whether a `$type` tag chooses the type. Input that
 * doesn't fit ends in a `DataError`, whose message leads to the place.
 */
#include "data/Record.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// One list gives both the enumerators and their names, so a new fruit needs an entry only here.
#define FRUITS(value) value(APPLE, 1) value(PEAR, 7)
NAMED_ENUM(Fruit, int, FRUITS)

struct Basket : TaggedRecord {
    int weight = 3;
    std::string owner = "nobody";
    static constexpr auto record() {
        // A field counts as default only if its table entry names the value: `leaveOutDefaults`
        // drops `weight` at 3, but keeps `total` at 0.
        return fields(field(&Basket::weight, "weight", 3), field(&Basket::owner, "owner"));
    }
};

struct FullBasket : Basket {
    std::string owner = "hidden one";  // hides the member of the base with the same name
    std::optional<std::vector<Fruit>> fruits;
    FileMap<Fruit, int> prices;
    int total = 0;
    static constexpr auto record() {
        // This `owner` stands before the fields of the base and is the one that JSON fills and
        // shows; `Basket::owner` stays "nobody". The order of the table is also the order of
        // writing. `total` is write-only, so a 9 in the text leaves it at 0.
        return fields(field(&FullBasket::owner, "owner"), fieldsOf<Basket>(),
            field(&FullBasket::fruits, "fruits"), field(&FullBasket::prices, "prices"),
            writeOnly(field(&FullBasket::total, "total")));
    }
};

TEST(Record, ReadsAndWritesFromOneTable) {
    // Keys and values may name a fruit or give its number: "1" is APPLE. 2.0 passes as the whole
    // number 2, and the unknown member `other` is skipped. `prices` keeps the order of the text,
    // so PEAR comes first although its number is higher.
    const auto basket = readRecord<FullBasket>(
        R"({"prices":{"PEAR":5,"1":2.0},"owner":"Ann","weight":4,"fruits":["PEAR",1],"total":9,"other":[]})",
        "test");
    EXPECT_EQ(basket.owner, "Ann");
    EXPECT_EQ(basket.Basket::owner, "nobody");
    EXPECT_EQ(basket.weight, 4);
    EXPECT_EQ(basket.total, 0);
    EXPECT_THAT(*basket.fruits, ElementsAre(Fruit::PEAR, Fruit::APPLE));
    EXPECT_THAT(basket.prices, ElementsAre(std::pair(Fruit::PEAR, 5), std::pair(Fruit::APPLE, 2)));
    EXPECT_EQ(writeRecord(basket),
        R"({"owner":"Ann","weight":4,"fruits":[7,1],"prices":{"PEAR":5,"APPLE":2},"total":0})");
}

TEST(Record, StylesLeaveOutDefaultsAndNullsAndNameEnumerations) {
    FullBasket basket;
    EXPECT_EQ(
        writeRecord(basket), R"({"owner":"hidden one","weight":3,"fruits":null,"prices":{},"total":0})");
    EXPECT_EQ(writeRecord(basket, {.leaveOutDefaults = true, .leaveOutNulls = true}),
        R"({"owner":"hidden one","prices":{},"total":0})");
    // 99 has no name and is written as a number even when names are asked for, so the value isn't
    // lost.
    basket.fruits = {Fruit::PEAR, static_cast<Fruit>(99)};
    EXPECT_THAT(writeRecord(basket, {.enumsByName = true}), HasSubstr(R"("fruits":["PEAR",99])"));
    EXPECT_EQ(readRecord<Basket>(R"({"WEIGHT":8})", "test", {.anyCase = true}).weight, 8);
}

// JSON values are copied, written and destroyed recursively. So a value that nests too deep would end
// the program.
TEST(Record, WhatNestsTooDeepIsRefused) {
    const auto nested = [](int depth, std::string inside = "") {
        return std::string(static_cast<std::size_t>(depth), '[') + inside +
               std::string(static_cast<std::size_t>(depth), ']');
    };
    EXPECT_EQ(parseJson(nested(100), "test").size(), 1u);
    for (int depth : {101, 120000}) EXPECT_THROW(parseJson(nested(depth), "test"), DataError);
    // The escaped quote in the middle doesn't end the text, so the 200 curly brackets behind it
    // are still inside and mustn't count.
    const std::string text = "\"" + std::string(200, '[') + "\\\"" + std::string(200, '{') + "\"";
    EXPECT_EQ(parseJson(nested(100, text), "test").size(), 1u);  // brackets inside texts don't count
    // These 200 objects lie side by side and close again at once. Depth is what counts, not the
    // number of brackets.
    std::string many = "[0";
    for (int i = 0; i < 200; ++i) many += ",{}";
    EXPECT_EQ(parseJson(many + "]", "test").size(), 201u);
}

TEST(Record, TagsChooseTheTypeAndUnknownOnesFail) {
    TypeTags tags;
    tags.add<Basket>("basket").add<FullBasket>("full");
    const RecordStyle style{.leaveOutNulls = true, .tags = &tags};
    // The pointer is to `Basket`, but the tag makes the object a `FullBasket`. Writing goes by the
    // real type too and puts the same tag back.
    const auto read = readRecord<std::shared_ptr<Basket>>(R"({"$type":"full","owner":"Ann"})", "test", style);
    ASSERT_TRUE(std::dynamic_pointer_cast<FullBasket>(read));
    EXPECT_THAT(writeRecord(read, style), testing::StartsWith(R"({"$type":"full","owner":"Ann")"));
    EXPECT_THROW(readRecord<std::shared_ptr<Basket>>(R"({"$type":"house"})", "test", style), DataError);
}

TEST(Record, TagsAreReadAsTheyAreWrittenAndWithTheNameAlone) {
    // Tags are written with this text before and after the name, as `Market.full, Market`. Reading
    // takes that form and the bare `full`.
    TypeTags tags("Market.", ", Market");
    tags.add<FullBasket>("full");
    const RecordStyle style{.leaveOutNulls = true, .tags = &tags};
    const auto read = readRecord<std::shared_ptr<Basket>>(R"({"$type":"full"})", "test", style);
    const std::string written = writeRecord(read, style);
    EXPECT_THAT(written, testing::StartsWith(R"({"$type":"Market.full, Market")"));
    EXPECT_TRUE(readRecord<std::shared_ptr<Basket>>(written, "test", style));
}

TEST(Record, MessagesNameTheFileTheMemberAndTheValue) {
    struct Case {
        const char* text;
        const char* message;
    };
    // 3000000000 is beyond the 2147483647 that an `int` holds. The key 4294967297 is 2^32 + 1: cut
    // down to 32 bits it would be 1 and pass for APPLE.
    for (const auto& [text, message] : {
             Case{R"({"fruits":[1,"PLUM"]})",
                 R"(basket.json: fruits[1] is "PLUM", where a known name belongs)"},
             Case{R"({"weight":3000000000})",
                 "basket.json: weight is 3000000000, where a whole number that fits belongs"},
             Case{R"({"weight":1.5})", "weight is 1.5"},
             Case{R"({"prices":{"x":1}})", "basket.json: prices.x is no key of this map"},
             Case{R"({"prices":{"4294967297":1}})", "basket.json: prices.4294967297 is no key of this map"},
             Case{R"([])", "basket.json is [], where an object belongs"},
             Case{R"({"weight":)", "basket.json: no JSON"},
             Case{R"({"weight":1E999})", "basket.json: no JSON"},
         })
        try {
            readRecord<FullBasket>(text, "basket.json");
            ADD_FAILURE() << text;
        } catch (const DataError& error) {
            EXPECT_THAT(error.what(), HasSubstr(message));
        }
}

TEST(Record, FloatsAreWrittenAsShortAsTheyAre) {
    struct Point {
        float x = 0.1f;
        RECORD(Point, x)
    };
    // As a double, 0.1f would be written as 0.10000000149011612. The digits must be the fewest
    // that lead back to the same float.
    EXPECT_EQ(writeRecord(Point{}), R"({"x":0.1})");
}

}  // namespace
