/*
 * Converts between a GUID and the four whiteboard numbers that store it, and makes the keys for
 * bought offers from a hash of the offer's text. `GuidFrom4Ints` and `To4Ints` must stay inverses,
 * or a stored player id would read back as another one.
 */
#include "player/BackOffice.h"

#include "player/ids/DeviceIds.h"
#include "text/Text.h"

namespace {
constexpr WhiteboardPredefinedId playerId[] = {PLAYER_ID_A, PLAYER_ID_B, PLAYER_ID_C, PLAYER_ID_D};
}

Guid Utils::GuidFrom4Ints(const std::array<int, 4>& numbers) {
    Guid guid;
    // Each number gives four bytes, the lowest first: 0x04030201 becomes 1, 2, 3, 4.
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

int Utils::GetBackOfficeIdAsInt(std::string_view text) {
    // Keys of bought offers contain this hash, so another result would lose track of them. The
    // unsigned sums wrap around; an empty text gives 371857150.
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
// Offer 12 gives "SO12P", and a negative hash keeps its sign: "SO-12P".
std::string Utils::WBBackOfficeIdPurchased(int offer) { return "SO" + std::to_string(offer) + "P"; }
