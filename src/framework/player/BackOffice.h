#pragma once

#include "data/Digest.h"
#include "player/Whiteboard.h"

// Players and offers, as the back office knows them.
namespace Utils {
// The player's id at the back office is a GUID. The whiteboard keeps it as four numbers.
Guid GuidFrom4Ints(const std::array<int, 4>& numbers);
std::array<int, 4> To4Ints(const Guid& guid);
std::string GetBOPlayerId(const Whiteboard& whiteboard);
bool CreateBOPlayerId(Whiteboard& whiteboard);  // false when the player has one already

int GetBackOfficeIdAsInt(std::string_view text);
std::string WBBackOfficeIdPurchased(std::string_view offer);  // the key that remembers a bought offer
std::string WBBackOfficeIdPurchased(int offer);
}  // namespace Utils
