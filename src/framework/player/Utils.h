#pragma once

#include "data/Digest.h"
#include "data/Record.h"
#include "player/Whiteboard.h"

#include <string>

class SceneObject;

// The player's id towards the back office is a GUID kept as four numbers of the whiteboard.
namespace Utils {
Guid GuidFrom4Ints(const std::array<int, 4>& numbers);
std::array<int, 4> To4Ints(const Guid& guid);
std::string GetBOPlayerId(const Whiteboard& whiteboard);
bool CreateBOPlayerId(Whiteboard& whiteboard);  // true when there was none

int GetBackOfficeIdAsInt(std::string_view text);
std::string WBBackOfficeIdPurchased(std::string_view offer);  // the key that remembers a bought offer
std::string WBBackOfficeIdPurchased(int offer);
}  // namespace Utils

namespace Quorb::Utils {
std::string formatTime(std::int64_t seconds);  // "1:05", "1:02:05"

// How the board fits screens of other shapes than 16:9.
float getAspectRatioDiff(float aspect);
float CalculateGridItemSizeAdjustValue(float aspect);
void scaleTransformByAspectRatio(SceneObject& object, float aspect);
}  // namespace Quorb::Utils

struct MurMurHash3 {
    static int GetHash(std::string_view text);  // that of texts, experiments and documents
};

// What a player gets at once: amounts to add to values of the whiteboard, in the order in which they are shown.
struct Chest {
    std::string offerBackofficeId;
    int requiredValue = 0;  // progress of the event that opens it
    FileMap<WhiteboardPredefinedId, int> rewards;
    static constexpr auto record() {
        return fields(field(&Chest::offerBackofficeId, "offerBackofficeId"),
            field(&Chest::requiredValue, "requiredValue"), field(&Chest::rewards, "rewards"));
    }
};
