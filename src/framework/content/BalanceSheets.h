#pragma once

#include "content/BalanceData.h"
#include "content/BankPrice.h"
#include "content/ChallengesBallanceData.h"
#include "content/LocalNotificationsData.h"
#include "content/VesperSeaChallengesBallanceData.h"
#include "files/Files.h"
#include "refill/EmitController.h"

#include <map>

// Designers keep the balance in tab-separated sheets; these parsers make what the game reads.
// Whatever a sheet lacks or says wrongly throws a DataError that names it: nothing is made of half
// a sheet. The columns of all sheets but the bank's go by their titles.

// What the files hold, by their names without folders.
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

// "Balance - Push notifications". A row that says something wrong is named and left out: the others still
// remind.
struct LocalNotificationsParser {
    static LocalNotificationsData Parse(std::string_view sheet);
};

// "Balance - Challenges": the daily tasks, and those of the sea's voyage. Rows that say something wrong are
// named and left out.
struct ChallengesBallanceParser {
    static ChallengesBallanceData Parse(std::string_view sheet);
};
struct VesperSeaVesperSeaChallengesBallanceParser {
    static VesperSeaChallengesBallanceData Parse(std::string_view sheet);
};

// The items whose costs the game looks for in "Items List and Cost". A row that misspells one is ignored.
[[nodiscard]] std::vector<std::string_view> itemsWithCosts();
// The items there that are rewards of won levels, each with a key of `RewardData` that its row sets.
[[nodiscard]] std::vector<std::pair<std::string_view, int>> endLevelRewardKeys();

// All files that a folder of sheets makes.
BalanceFiles convertBalance(const Path& folder);
