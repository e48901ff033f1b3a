#include "content/BalanceFaults.h"

#include "content/BalanceData.h"
#include "content/BalanceSheets.h"
#include "content/BankPrice.h"
#include "content/VesperSeaChallengesBallanceData.h"

#include <algorithm>
#include <set>

namespace {

using Faults = std::vector<std::string>;

void findFaults(const BallanceData& costs, Faults& faults) {
    for (const std::string_view item : itemsWithCosts())
        if (!costs.ballanceValues.contains(item))  // a price of 0 is one, too: it may be free for a weekend
            faults.push_back(fmt::format("'{}' has no price", item));
}

void findFaults(const RewardData& rewards, Faults& faults) {
    for (const auto& [item, key] : endLevelRewardKeys())
        if (!rewards.rewardValues.contains(key)) faults.push_back(fmt::format("'{}' pays nothing", item));
}

void findFaults(const std::vector<BankPrice>& products, Faults& faults) {
    for (const BankPrice& each : products) {
        BankPrice product = each;
        product.AddRewards();
        if (!(product.offerFinalPrice > 0)) faults.push_back(fmt::format("{} has no price", product.id));
        if (product.goods().empty()) faults.push_back(fmt::format("{} brings nothing", product.id));
    }
}

void findFaults(const DefaultPowerUpData& made, Faults& faults) {
    constexpr std::size_t kinds = 4;
    constexpr int least = 3;  // any two tiles of a colour can be popped
    if (made.DefaultPowerUps.size() != kinds)
        faults.push_back(
            fmt::format("{} power-ups have numbers under 'Tiles to create' and 'Chibi Defaul Fill', not {}",
                made.DefaultPowerUps.size(), kinds));
    std::set<int> groups;
    for (const PowerUp& each : made.DefaultPowerUps)
        if (each.pieces < least || !groups.insert(each.pieces).second)
            faults.push_back(
                fmt::format("'Tiles to create' is {}: a group needs {} tiles or more, and makes one power-up",
                    each.pieces, least));
}

void findFaults(const auto&, Faults&) {}

// A task that counts something which this program doesn't know could never be done.
bool isKnown(const TaskPieces& pieces) {
    return !pieces || std::ranges::none_of(*pieces, [](EPieceType type) { return enumName(type).empty(); });
}
bool isKnown(const ChallengesBallanceData::Challenge& task) {
    return task.actionType < ChallengeActionType::Undefined;
}
bool isKnown(const VesperSeaChallenge& task) {
    return std::ranges::all_of(
        task.actionTypes, [](auto action) { return action < VesperSeaChallengeActionType::Undefined; });
}
template <class Tasks>
requires requires(Tasks tasks) { tasks.Challenges; }
void findFaults(const Tasks& tasks, Faults& faults) {
    for (const auto& task : tasks.Challenges)
        if (!isKnown(task) || !isKnown(task.pieceTypes) || !isKnown(task.triggers))
            faults.push_back(fmt::format("task {} counts something unknown", task.id));
}

template <class Model>
void read(std::string_view text, std::string_view file, Faults& faults) {
    findFaults(readRecord<Model>(text, file), faults);
}

// The texts that say what is paid and earned, and those that name pieces.
struct Values {
    std::string_view file;
    void (*read)(std::string_view text, std::string_view file, Faults& faults);
    std::string_view sheet = {};  // the one from which it is made, in which people look for the fault
    bool mayBeNegative = false;
};
constexpr std::string_view items = "Items List and Cost", bank = "Bank", tasks = "Challenges";
constexpr Values texts[] = {
    {"CostData.json", read<BallanceData>, items},
    {"BalanceRewardData.json", read<RewardData>, items},
    {"BalanceBank.json", read<std::vector<BankPrice>>, bank},
    {"SpecialRewards.json", read<SpecialRewardData>, items},
    {"DayRewardData.json", read<DayRewardData>, items},
    {"defaultPowerUpData.json", read<DefaultPowerUpData>, items},
    {"LoyaltySystemBalanceData.json", read<LoyaltyRewardData>, items},
    {"ClubCostBallance.json", read<ClubCostBallanceData>, items},
    {"AmountsByLevel.json", read<Json>},
    {"WatchAdLevel.json", read<FileMap<std::string, int>>},
    {"RewardGoldPopup.json", read<FileMap<std::string, int>>},
    {"LiveInside.json", read<FileMap<std::string, int>>},
    {"InfiniteLives.json", read<FileMap<std::string, int>>},
    {"Quest/QuestData/json/WatchAdRewards.json", read<Json>},
    {"ItemsNamesAndTutorialText.json", read<std::vector<PieceTutorialData>>, {}, true},
    {"Challenges.json", read<ChallengesBallanceData>, tasks, true},
    {"VesperSeaChallenges.json", read<VesperSeaChallengesBallanceData>, tasks, true},
};

void findNegative(const Json& json, const std::string& name, Faults& faults) {
    if (json.is_number() && json.get<double>() < 0)
        faults.push_back(fmt::format("'{}' is {}", name, json.dump()));
    if (json.is_structured())
        for (const auto& each : json.items())
            findNegative(each.value(), json.is_array() ? name : each.key(), faults);
}

}  // namespace

std::vector<std::string> balanceFaults(std::string_view key, std::string_view text) {
    constexpr std::string_view folder = "Assets/Bundles/";
    const std::string_view file = key.starts_with(folder) ? key.substr(folder.size()) : key;
    const auto* values = std::ranges::find(texts, file, &Values::file);
    if (values == std::end(texts)) return {};
    Faults faults;
    try {
        if (!values->mayBeNegative) findNegative(parseJson(text, file), "", faults);
        values->read(text, file, faults);
    } catch (const DataError& error) {
        return {error.what()};
    }
    const std::string source =
        values->sheet.empty() ? std::string(file) : fmt::format("Balance - {}.tsv ({})", values->sheet, file);
    for (std::string& fault : faults) fault = fmt::format("{}: {}", source, fault);
    return faults;
}
