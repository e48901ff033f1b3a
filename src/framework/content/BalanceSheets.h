#pragma once

#include "Sheet.h"
#include "content/BalanceData.h"
#include "content/BankPrice.h"
#include "content/ChallengesBallanceData.h"
#include "content/LocalNotificationsData.h"
#include "content/VesperSeaChallengesBallanceData.h"
#include "files/Files.h"
#include "refill/EmitController.h"

#include <map>

// Designers keep the balance in tab-separated sheets; these parsers make the files that the game reads. If
// something is missing or wrong in a sheet, a DataError names it, and no file is made from that sheet. With a
// cell that should hold a number and doesn't, a parser goes on as if it were empty, and adds it to `slips`.
// There it also names what would go out as something else than its writer meant: rows that stand twice or
// that nothing reads, and cells that are empty and mustn't be. Columns are found by their titles; in a bank's
// sheet without titles they are counted.

// The content of each file, by its name without folders.
using BalanceFiles = std::map<std::string, Json>;

// "Balance - Items List and Cost": costs, and rewards for levels, for chapters of the story and for
// coming back.
struct BalanceRawardDataParser {
    static BalanceFiles Parse(std::string_view sheet, Slips* slips = nullptr);
};

// "Balance - Bank"
struct BalanceBankParser {
    static std::vector<BankPrice> Parse(std::string_view sheet, Slips* slips = nullptr);
};

// "Balance - Mini Shop segmentation"
struct MiniShopSegmentationParser {
    static std::vector<MiniShopSegmentation> Parse(std::string_view sheet, Slips* slips = nullptr);
};

// "Balance - Segment_ID"
struct BOSegmentsParser {
    static SegmentBallanceData Parse(std::string_view sheet, Slips* slips = nullptr);
};

// "Balance - Levels Emit Order"
struct LevelsEmitOrderParser {
    static LevelsEmitOrder ParseTsv(std::string_view sheet, Slips* slips = nullptr);
};

// "Balance - Push notifications". Faulty rows are named and left out.
struct LocalNotificationsParser {
    static LocalNotificationsData Parse(std::string_view sheet, Slips* slips = nullptr);
};

// "Balance - Challenges": the daily tasks, and those of the sea's voyage. Faulty rows are named and left out.
struct ChallengesBallanceParser {
    static ChallengesBallanceData Parse(std::string_view sheet, Slips* slips = nullptr);
};
struct VesperSeaVesperSeaChallengesBallanceParser {
    static VesperSeaChallengesBallanceData Parse(std::string_view sheet, Slips* slips = nullptr);
};

// The items whose costs the game looks for in "Items List and Cost". A row that misspells one is a slip.
[[nodiscard]] std::vector<std::string_view> itemsWithCosts();
// The sheet's rows about won levels: the item's name, and a key of `RewardData` that the row sets.
[[nodiscard]] std::vector<std::pair<std::string_view, int>> endLevelRewardKeys();

// Converts all sheets in a folder. Throws DataError if there is any slip, and names all of them.
BalanceFiles convertBalance(const Path& folder);
