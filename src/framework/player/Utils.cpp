/*
 * Turns the player's back office id into whiteboard numbers and back, derives numbers and keys
 * from texts, and formats times and board scales. CreateBOPlayerId splits a random GUID with
 * To4Ints and stores the parts; GetBOPlayerId joins them again through GuidFrom4Ints. The
 * functions keep no state of their own, and CreateBOPlayerId alone changes the whiteboard it is
 * given.
 */
#include "player/Utils.h"

#include "scene/SceneObject.h"
#include "text/Text.h"

using enum WhiteboardPredefinedId;

namespace {
constexpr WhiteboardPredefinedId playerId[] = {PLAYER_ID_A, PLAYER_ID_B, PLAYER_ID_C, PLAYER_ID_D};
}

Guid Utils::GuidFrom4Ints(const std::array<int, 4>& numbers) {
    Guid guid;
    // The lowest byte of each number comes first: 0x0A0B0C0D gives the bytes 0D 0C 0B 0A.
    for (std::size_t i = 0; i < guid.bytes.size(); ++i)
        guid.bytes[i] = static_cast<std::uint8_t>(static_cast<unsigned>(numbers[i / 4]) >> 8 * (i % 4));
    return guid;
}

std::array<int, 4> Utils::To4Ints(const Guid& guid) {
    std::array<int, 4> numbers{};
    ByteReader reader(guid.bytes, "guid");
    for (int& number : numbers) number = reader.i32();
    return numbers;
}

std::string Utils::GetBOPlayerId(const Whiteboard& whiteboard) {
    std::array<int, 4> numbers{};
    for (std::size_t i = 0; i < 4; ++i) numbers[i] = whiteboard.valueOf(playerId[i]);
    return GuidFrom4Ints(numbers).text();
}

bool Utils::CreateBOPlayerId(Whiteboard& whiteboard) {
    if (whiteboard.valueOf(PLAYER_ID_A) != 0) return false;
    const std::array<int, 4> numbers = To4Ints(Guid::random());
    for (std::size_t i = 0; i < 4; ++i) whiteboard.GetData(playerId[i])->SetValue(numbers[i]);
    return true;
}

// Even and odd UTF-16 units feed separate hashes, up to the first zero unit. Overflow wraps on
// purpose: "a" gives 177604 + 5381 * 1566083941, which is 372029373 in 32 bits. The result becomes
// part of saved keys, so another result would lose track of bought offers.
int Utils::GetBackOfficeIdAsInt(std::string_view text) {
    std::uint32_t even = 5381, odd = 5381;
    const std::u16string units = toUtf16(text);
    for (std::size_t i = 0; i < units.size() && units[i] != 0; ++i) {
        std::uint32_t& hash = i % 2 == 0 ? even : odd;
        hash = hash * 33 ^ units[i];
    }
    return static_cast<int>(even + odd * 1566083941u);
}

std::string Utils::WBBackOfficeIdPurchased(std::string_view offer) {
    return WBBackOfficeIdPurchased(GetBackOfficeIdAsInt(offer));
}
std::string Utils::WBBackOfficeIdPurchased(int offer) { return "SO" + std::to_string(offer) + "P"; }

std::string Quorb::Utils::formatTime(std::int64_t seconds) {
    // Whole days drop out: 90061 seconds give "1:01:01".
    const std::int64_t hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
    return hours > 0 ? fillText("{0}:{1,2:D2}:{2,2:D2}", hours, minutes, seconds % 60)
                     : fillText("{0}:{1,2:D2}", minutes, seconds % 60);
}

float Quorb::Utils::getAspectRatioDiff(float aspect) { return aspect / (16.f / 9); }

float Quorb::Utils::CalculateGridItemSizeAdjustValue(float aspect) {
    constexpr float wide = 16.f / 9;
    if (aspect < wide) return 1;
    if (aspect - wide <= 0.01f) return 0.96f;
    // For an aspect of 2 this is 0.889, and the result about 0.868. scaleTransformByAspectRatio
    // multiplies that by 1.125, so the object shrinks to about 0.977.
    const float narrower = wide / aspect;
    return narrower + (1 - narrower) * -0.185f;
}

void Quorb::Utils::scaleTransformByAspectRatio(SceneObject& object, float aspect) {
    const float factor = CalculateGridItemSizeAdjustValue(aspect) * getAspectRatioDiff(aspect);
    // The factor applies to the present scale, so a second call scales again.
    object.setLocalScale(object.localScale() * glm::vec3(factor, factor, 1));
}

int MurMurHash3::GetHash(std::string_view text) { return static_cast<int>(murmur3(bytesOf(text), 564)); }
