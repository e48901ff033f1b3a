#include "content/BalanceSheets.h"

#include "PowerUpSheet.h"
#include "Sheet.h"
#include "TableFile.h"
#include "data/RecordNumber.h"
#include "player/Good.h"
#include "player/PurchaseManager.h"
#include "player/ids/ChallengeIds.h"
#include "player/ids/ClubIds.h"

#include <algorithm>

using enum WhiteboardPredefinedId;
using Names = BalanceNames;

namespace {

using Row = Sheet::Row;

constexpr std::string_view goldInside = "Gold inside", goldCost = "Gold Cost";

using Rewards = FileMap<WhiteboardPredefinedId, int>;

// Whether the good is a booster that is free for some time. Players get these for coming back daily, but not
// for coming back after a while.
bool isBoosterTime(const Good& good) {
    return good.reads == Good::Reads::time && good.id != WhiteboardPredefinedId::INFINITIVE_LIVES;
}

void addRewards(Rewards& rewards, const Row& row, bool withBoosterTime) {
    for (const Good& good : allGoods()) {
        if (good.column.empty() || (isBoosterTime(good) && !withBoosterTime)) continue;
        const std::optional<float> amount = row.number<float>(good.column);
        if (!amount) continue;
        rewards[good.id] = static_cast<int>(*amount * static_cast<float>(good.minutes));
        // Only hours have fractions: "1.500" coins would be one.
        if (good.minutes == 1 && !numberFrom<int>(row.cell(good.column)))
            row.addSlip(fmt::format("'{}' is '{}', no whole number", good.column, row.cell(good.column)));
    }
}

// The member of `record` with this name. `Good.cpp` has the names.
template <class Model>
int& numberIn(Model& record, std::string_view name) {
    if (int* number = numberNamed(record, name)) return *number;
    throw DataError(fmt::format("'{}' in Good.cpp is no number of the record that has amounts", name));
}

constexpr std::string_view specialRewards[] = {Names::SPECIAL_REWARD_GAME_UPDATE,
    Names::SPECIAL_REWARD_FACEBOOK_CONNECT, Names::SPECIAL_REWARD_7_DAYS_COMING_BACK};

// Items that have a cost although `PurchaseManager` doesn't sell them.
constexpr std::string_view withCosts[] = {Names::ADDITIONAL_5_MOVES, Names::ADDITIONAL_5_MOVES_BOMB,
    Names::ADDITIONAL_5_MOVES_MEGAROCKET_PICKAXE, Names::ADDITIONAL_5_MOVES_MEGAROCKET_RAINBOW,
    Names::ADDITIONAL_5_MOVES_BOMBS_MEGAROCKET_RAINBOW, Names::ADDITIONAL_15_MOVES_MEGAROCKET_TNTBARREL,
    Names::ADDITIONAL_50_MOVES_RAINBOW_TNTBARREL, Names::PREGAME_BOOSTER_TWO_SMALL_BOMBS,
    Names::PREGAME_BOOSTER_CHARGED_CHIBI, Names::PREGAME_BOOSTER_CHIBI_WITH_ROCKET};

// The sheet's rows about won levels, each with the keys of `RewardData` that it sets. The blank
// after "Rainbow Pearl" is right: without it the row is about a booster that is sold.
struct EndLevelReward {
    std::string_view item;
    int coins = 0;
    int coinsToo = 0;  // rockets have two keys, one for each direction
    int stars = 0;
};
constexpr EndLevelReward endLevelRewards[] = {
    {.item = Names::VICTORY, .coins = 997, .stars = 1000},
    {.item = Names::HARD_VICTORY, .coins = 998, .stars = 1001},
    {.item = Names::SUPER_HARD_VICTORY, .coins = 999, .stars = 1002},
    {.item = Names::Rocket, .coins = 204, .coinsToo = 202},
    {.item = Names::MegaRocket, .coins = 203, .coinsToo = 205},
    {.item = Names::Bomb, .coins = 200},
    {.item = Names::TNT, .coins = 201},
    {.item = "Rainbow Pearl ", .coins = 208},
};

void readEndLevelReward(const Row& row, RewardData& rewards) {
    const auto reward = std::ranges::find(endLevelRewards, row.cell("Item"), &EndLevelReward::item);
    if (reward == std::end(endLevelRewards)) return;
    const auto set = [&](int key, std::string_view title) {
        if (key == 0) return;
        if (rewards.rewardValues.contains(key)) row.fail("stands in the sheet twice");
        rewards.rewardValues[key] = row.needed<int>(title);
    };
    set(reward->coins, goldInside);
    set(reward->coinsToo, goldInside);
    set(reward->stars, "Stars Reward");
}

// Reads a row such as "Quest Area 1 Day 2".
void readChapter(const Row& row, DayRewardData& chapters) {
    const std::vector<std::string> words = split(row.cell("Item"), ' ');
    const std::optional<int> area = words.size() > 4 ? numberFrom<int>(words[2]) : std::nullopt;
    const std::optional<int> day = words.size() > 4 ? numberFrom<int>(words[4]) : std::nullopt;
    if (!area || !day) row.fail("names no area and day");
    DayRewardData::DayReward& reward = chapters.questArea[*area][*day];
    reward = {.gold = row.needed<int>(goldInside), .money = row.needed<float>("Gold inside $$$")};
    for (const Good& good : allGoods())
        if (!good.chapter.empty()) numberIn(reward, good.chapter) = row.number<int>(good.column).value_or(0);
}

void readLoyalty(const Row& row, std::vector<LoyaltyReward>& rewards) {
    LoyaltyReward reward{.initChanse = row.number<float>("Initial chance %").value_or(0),
        .increaseChance = row.number<float>("weight increase %").value_or(0),
        .id = static_cast<int>(rewards.size())};
    addRewards(reward.rewards, row, true);
    rewards.push_back(std::move(reward));
}

bool isOneOf(std::span<const std::string_view> names, std::string_view name) {
    return std::ranges::find(names, name) != names.end();
}

bool hasCost(std::string_view item) { return isOneOf(itemsWithCosts(), item); }

template <class Model>
Json jsonOf(const Model& model) {
    static const RecordStyle plain;
    return RecordWriter{plain}.write(model);
}

// Returns the number in a cell of the bank's sheet, or 0 if it is empty. Cells are counted from the one
// with the product's id.
template <class Number>
Number numberAt(const std::vector<std::string>& cells, std::size_t place) {
    if (place >= cells.size() || trim(cells[place]).empty()) return 0;
    if (const std::optional<Number> number = numberFrom<Number>(cells[place])) return *number;
    throw DataError(fmt::format("{}: '{}' is no number", cells[0], cells[place]));
}

// Whether three digits follow each comma, as in "12,500 coins". In "2,7500" a digit is too many.
bool hasCommasInPlace(std::string_view gold) {
    const auto isDigit = [&](std::size_t at) {
        return at < gold.size() && gold[at] >= '0' && gold[at] <= '9';
    };
    for (std::size_t comma = gold.find(','); comma != gold.npos; comma = gold.find(',', comma + 1))
        if (!isDigit(comma + 1) || !isDigit(comma + 2) || !isDigit(comma + 3) || isDigit(comma + 4))
            return false;
    return true;
}

// Whether coins are written as a whole number, in which commas may stand before each three digits.
bool isWholeAmount(std::string_view gold) {
    const std::size_t comma = gold.find(',');
    const bool beginsWithDigit = gold.front() >= '0' && gold.front() <= '9';
    return beginsWithDigit && (comma == gold.npos || comma <= 3) && hasCommasInPlace(gold) &&
           numberFrom<int>(replaceEach(gold, ",", ""));
}

BankPrice readProduct(const std::string& line, std::size_t id, Slips* slips) {
    const std::vector<std::string> all = split(line, '\t'),
                                   cells = split(std::string_view(line).substr(id), '\t');
    const std::string gold = cells.size() > 3 ? cells[3] : "";
    if (!hasCommasInPlace(gold)) throw DataError(fmt::format("{}: '{}' is no number", cells[0], gold));
    if (slips && !trim(gold).empty() && !isWholeAmount(trim(gold)))
        slips->push_back(fmt::format("{}: '{}' is no whole number of coins", cells[0], gold));
    BankPrice product(cells[0], gold);
    product.offerFinalPrice = numberAt<float>(cells, 2);
    product.offerBackOfficeID = all.size() > 1 ? all[1] : "";
    return product;
}

BankPrice readPack(const std::string& line, std::size_t id, Slips* slips) {
    constexpr std::size_t lable = 19;
    const std::vector<std::string> cells = split(std::string_view(line).substr(id), '\t');
    BankPrice pack = readProduct(line, id, slips);
    for (const Good& good : allGoods()) {
        if (good.pack.column == 0) continue;
        numberIn(pack, good.pack.number) = good.minutes == 1
                                               ? numberAt<int>(cells, good.pack.column)
                                               : static_cast<int>(numberAt<float>(cells, good.pack.column) *
                                                                  static_cast<float>(good.minutes));
    }
    if (lable < cells.size()) pack.lable = cells[lable];
    return pack;
}

}  // namespace

std::vector<std::string_view> itemsWithCosts() {
    std::vector<std::string_view> items(std::begin(withCosts), std::end(withCosts));
    for (const PurchaseManager::Sold& sold : PurchaseManager::soldItems()) items.push_back(sold.cost);
    return items;
}

std::vector<std::pair<std::string_view, int>> endLevelRewardKeys() {
    std::vector<std::pair<std::string_view, int>> keys;
    for (const EndLevelReward& reward : endLevelRewards)
        for (const int key : {reward.coins, reward.coinsToo, reward.stars})
            if (key != 0) keys.emplace_back(reward.item, key);
    return keys;
}

BalanceFiles BalanceRawardDataParser::Parse(std::string_view text, Slips* slips) {
    const Sheet sheet(text, "Item", slips);
    RewardData rewards;
    BallanceData costs;
    DayRewardData chapters;
    SpecialRewardData special;
    ClubCostBallanceData clubs;
    LoyaltyRewardData loyalty;
    const auto notValid = [](const Row& row) {
        throw DataError(fmt::format("{}Ballance parameter - not valid -\n'{}'", row.cell("Item"), row.text));
    };
    for (const Row& row : sheet.rows) {
        const std::string_view item = row.cell("Item");
        if (row.holds(Names::CREATE_NEW_CLUB_COST))
            clubs.NewClubGold = row.number<int>(goldCost).value_or(clubs.NewClubGold);
        if (row.holds(Names::CLUB_HELP))
            clubs.ClubHelpGold = row.number<int>(goldInside).value_or(clubs.ClubHelpGold);
        if (row.holds("End level rewards")) {
            readEndLevelReward(row, rewards);
        } else if (row.text.starts_with("Quest Area ")) {
            readChapter(row, chapters);
        } else if (row.holds("Loyalty System V2 Reward")) {
            readLoyalty(row, loyalty.dailyRewards);
        } else if (row.holds("Loyalty System V2 day 7 Reward")) {
            readLoyalty(row, loyalty.weeklyRewards);
        } else if (isOneOf(specialRewards, item)) {
            addRewards(special.SpecialRewards[std::string(item)], row, false);
        } else if (item == Names::CHIBI_MULTIPLIER) {
            if (!row.number<float>("Multiplier")) notValid(row);
            costs.ComboChibiMultiplier = *row.number<float>("Multiplier");
        } else if (hasCost(item)) {
            if (!row.number<int>(goldCost)) notValid(row);
            costs.ballanceValues[std::string(item)] = *row.number<int>(goldCost);
        }
    }
    return {{"BalanceRewardData.json", jsonOf(rewards)}, {"CostData.json", jsonOf(costs)},
        {"DayRewardData.json", jsonOf(chapters)},
        {"defaultPowerUpData.json", jsonOf(DefaultPowerUpData{powerUpsFrom(sheet)})},
        {"SpecialRewards.json", jsonOf(special)}, {"ClubCostBallance.json", jsonOf(clubs)},
        {"LoyaltySystemBalanceData.json", jsonOf(loyalty)}};
}

std::vector<BankPrice> BalanceBankParser::Parse(std::string_view text, Slips* slips) {
    std::vector<BankPrice> products;
    for (const std::string& line : splitLines(text)) {
        const std::size_t gold = line.find("gold_", 1), alternate = line.find("alternate", 1),
                          pack = line.find("bank_pack_", 1);
        if (gold != line.npos)
            products.push_back(readProduct(line, alternate == line.npos ? gold : alternate, slips));
        if (pack != line.npos) products.push_back(readPack(line, pack, slips));
    }
    return products;
}

std::vector<MiniShopSegmentation> MiniShopSegmentationParser::Parse(std::string_view text, Slips* slips) {
    constexpr std::string_view least = "Max Deposit Amount Min", most = "Max Deposit Amount Max";
    const Sheet sheet(text, least, slips);
    std::vector<MiniShopSegmentation> segments;
    for (const Row& row : sheet.rows) {
        const auto cells = [&](std::initializer_list<std::string_view> titles) {
            std::vector<std::string> texts;
            for (const std::string_view title : titles) texts.emplace_back(row.cell(title));
            return texts;
        };
        segments.push_back({row.number<float>(least).value_or(0), row.number<float>(most).value_or(0),
            cells({"Bank pack 1 ID", "Bank pack 2 ID"}), cells({"Gold 1 ID", "Gold 2 ID", "Gold 3 ID"})});
    }
    return segments;
}

SegmentBallanceData BOSegmentsParser::Parse(std::string_view text, Slips* slips) {
    const Sheet sheet(text, "Segment id", slips);
    SegmentBallanceData table;
    for (const Row& row : sheet.rows) {
        const auto id = row.number<int>("Segment id");
        const auto depositMin = row.number<int>("Last dep. Days ago Min"),
                   depositMax = row.number<int>("Last dep. Days ago Max");
        const auto daysMin = row.number<int>("Days from registration Min"),
                   daysMax = row.number<int>("Days from registration Max");
        if (!id || !depositMin || !depositMax || !daysMin || !daysMax) continue;
        const int highest = row.number<int>("Level Max").value_or(0);
        table.BOSegments.push_back({.segmentID = *id,
            .description = std::string(row.cell("Segment description")),
            .lastDepositDaysAgoMin = *depositMin,
            .lastDepositDaysAgoMax = *depositMax,
            .lastMedian5DepositsMin = row.number<float>("Min. Avg deposit last 5 deposits ($)").value_or(0),
            .lastMedian5DepositsMax = row.number<float>("Max. avg deposit last 5 deposits ($)").value_or(0),
            .daysFromRegistrationMin = *daysMin,
            .daysFromRegistrationMax = *daysMax,
            .minLevel = row.number<int>("Level Min").value_or(0),
            .maxLevel = highest == 0 ? BOSegment().maxLevel : highest,
            .nonDepositor =
                row.cell("Segment description").find("Non_Depositors") != std::string_view::npos});
    }
    return table;
}

LevelsEmitOrder LevelsEmitOrderParser::ParseTsv(std::string_view text, Slips* slips) {
    const Sheet sheet(text, "From Level", slips);
    LevelsEmitOrder table;
    for (const Row& row : sheet.rows) {
        LevelsEmitOrder::Row order{
            row.number<int>("From Level").value_or(0), row.number<int>("To Level").value_or(0), {}};
        for (int attempt = 1; attempt <= 10; ++attempt)
            order.emitNumber.push_back(row.number<int>(std::to_string(attempt)).value_or(0));
        table.emitOrder.push_back(std::move(order));
    }
    return table;
}

BalanceFiles convertBalance(const Path& folder) {
    std::string all;
    const auto converted = [&](const char* name, auto convert) {
        const std::string file = fmt::format("Balance - {}.tsv", name);
        const std::optional<std::string> text = readTableFile(folder / file);
        if (!text) throw DataError(file + " is missing");
        Slips slips;
        try {
            auto made = convert(*text, &slips);
            for (const std::string& slip : slips) all += fmt::format("\n{}: {}", file, slip);
            return made;
        } catch (const DataError& error) {
            throw DataError(fmt::format("{}: {}", file, error.what()));
        }
    };
    BalanceFiles files = converted("Items List and Cost", BalanceRawardDataParser::Parse);
    files["BalanceBank.json"] = jsonOf(converted("Bank", BalanceBankParser::Parse));
    files["MiniShopSegmentation.json"] =
        jsonOf(converted("Mini Shop segmentation", MiniShopSegmentationParser::Parse));
    files["BOSegments.json"] = jsonOf(converted("Segment_ID", BOSegmentsParser::Parse));
    files["LevelsEmitOrder.json"] = jsonOf(converted("Levels Emit Order", LevelsEmitOrderParser::ParseTsv));
    files["Challenges.json"] = jsonOf(converted("Challenges", ChallengesBallanceParser::Parse));
    files["VesperSeaChallenges.json"] =
        jsonOf(converted("Challenges", VesperSeaVesperSeaChallengesBallanceParser::Parse));
    files["LocalNotifications.json"] =
        jsonOf(converted("Push notifications", LocalNotificationsParser::Parse));
    if (!all.empty()) throw DataError("balance sheets:" + all);
    return files;
}
