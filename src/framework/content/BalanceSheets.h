#pragma once

#include "content/BalanceData.h"
#include "content/BankPrice.h"
#include "content/ChallengesBallanceData.h"
#include "content/LocalNotificationsData.h"
#include "content/VesperSeaChallengesBallanceData.h"
#include "files/Files.h"
#include "refill/EmitController.h"

#include <map>

// Designers keep the balance in tab-separated sheets; these make what the game reads. Columns go by their titles. Whatever
// a sheet lacks or says wrongly throws DataError, which names it: nothing is made of half a sheet.

// By the name of the file, without its folder.
using BalanceFiles = std::map<std::string, Json>;

// "Balance - Items List and Cost": costs, rewards, and what the story's chapters and coming back pay.
struct BalanceRawardDataParser {
    static BalanceFiles Parse(std::string_view sheet);
};

// "Balance - Bank"
struct BalanceBankParser {
    static std::vector<BankPrice> Parse(std::string_view sheet);
};

// "Balance - Mini Shop segmentation"
struct MiniShopSegmentationParser {
    static std::vector<MiniShopSegmentation> Parse(std::string_view sheet);
};

// "Balance - Segment_ID"
struct BOSegmentsParser {
    static SegmentBallanceData Parse(std::string_view sheet);
};

// "Balance - Levels Emit Order"
struct LevelsEmitOrderParser {
    static LevelsEmitOrder ParseTsv(std::string_view sheet);
};

// "Balance - Push notifications". A row that says something wrong is named and left out: the others still remind.
struct LocalNotificationsParser {
    static LocalNotificationsData Parse(std::string_view sheet);
};

// "Balance - Challenges": the daily tasks, and those of the sea's voyage. Rows that say something wrong are named and left out.
struct ChallengesBallanceParser {
    static ChallengesBallanceData Parse(std::string_view sheet);
};
struct VesperSeaVesperSeaChallengesBallanceParser {
    static VesperSeaChallengesBallanceData Parse(std::string_view sheet);
};

// What the game looks for in that sheet. A row that misspells it is no row of the game's.
[[nodiscard]] std::vector<std::string_view> itemsWithCosts();
// With the keys of `RewardData` that their rows set.
[[nodiscard]] std::vector<std::pair<std::string_view, int>> endLevelRewardKeys();

// All files that a folder of sheets makes.
BalanceFiles convertBalance(const Path& folder);
