/*
 * Writes values to bytes and reads them back, gives the reader input that ends too early, and
 * compares digests, Base64 and GUIDs with known results. The reader moves on with each call, so
 * values must be read in the order in which they were written.
 */
#include "data/Bytes.h"
#include "data/Digest.h"
#include "data/Json.h"

#include <gmock/gmock.h>

#include <limits>

namespace {

TEST(Bytes, ReadBackWhatWasWritten) {
    const std::string longText(300, 'x');
    ByteWriter out;
    out.i32(-5);
    out.i64(std::numeric_limits<std::int64_t>::min());
    out.f32(0.25f);
    out.text(longText);
    out.text("");
    ByteReader in(out.written(), "test");
    EXPECT_EQ(in.i32(), -5);
    EXPECT_EQ(in.i64(), std::numeric_limits<std::int64_t>::min());
    EXPECT_EQ(in.f32(), 0.25f);
    EXPECT_EQ(in.text(), longText);
    EXPECT_EQ(in.text(), "");
    EXPECT_EQ(in.left(), 0u);
}

TEST(Bytes, NeverReadsPastTheEnd) {
    const auto reader = [](const Bytes& bytes) { return ByteReader(bytes, "test"); };
    EXPECT_THROW(reader({1, 2, 3}).u32(), DataError);
    EXPECT_THROW(reader({200, 1, 'a'}).text(), DataError);
    EXPECT_THROW(reader({0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF}).text(), DataError);
    // The count is 2147483647 here, and that many elements of four bytes can't fit into the two
    // bytes that follow. Refusing it at once keeps a caller from reserving room for them.
    EXPECT_THROW(reader({0xFF, 0xFF, 0xFF, 0x7F, 1, 2}).count(4), DataError);
    EXPECT_THROW(reader({0xFF, 0xFF, 0xFF, 0xFF}).count(1), DataError);
    EXPECT_EQ(reader({1, 0, 0, 0, 9}).count(1), 1u);
}

TEST(Digest, GivesThePublishedValues) {
    EXPECT_EQ(toHex(md5(bytesOf(""))), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(toHex(hmacMd5(bytesOf("Jefe"), bytesOf("what do ya want for nothing?"))),
        "750c783e6ab0b503eaa86e310a5db738");
    EXPECT_EQ(crc32(bytesOf("123456789")), 0xCBF43926u);
    // The checksum of the first part is the start value for the second, so data may come in
    // pieces.
    EXPECT_EQ(crc32(bytesOf("6789"), crc32(bytesOf("12345"))), 0xCBF43926u);
    EXPECT_EQ(murmur3(bytesOf("abc"), 0), 3017643002u);
    EXPECT_EQ(murmur3(bytesOf(""), 564), 1453612907u);
    // Lengths from 0 to 3 cover each remainder of Base64's groups of three bytes.
    for (const std::string text : {"", "a", "ab", "abc", "a\xFF"}) {
        const auto back = fromBase64(toBase64(bytesOf(text)));
        ASSERT_TRUE(back);
        EXPECT_EQ(textOf(*back), text);
    }
    EXPECT_FALSE(fromBase64("ab*="));
}

TEST(Digest, GuidsAreOfVersionFour) {
    const std::string text = Guid::random().text();
    EXPECT_THAT(text, testing::MatchesRegex("........-....-4...-[89ab]...-............"));
    EXPECT_NE(text, Guid::random().text());
    // The first three groups are stored with their lowest byte first: 33 22 11 00 is written as
    // 00112233. The last eight bytes keep their order.
    EXPECT_EQ((Guid{{0x33, 0x22, 0x11, 0x00, 0x55, 0x44, 0x77, 0x66, 0x88, 0x99, 0xaa, 0xbb, 0xcc, 0xdd, 0xee,
                        0xff}}
                      .text()),
        "00112233-4455-6677-8899-aabbccddeeff");
}

}  // namespace
