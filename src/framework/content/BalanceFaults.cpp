#include "content/BalanceFaults.h"

#include "content/BalanceData.h"
#include "content/BalanceSheets.h"
#include "content/BankPrice.h"
#include "content/VesperSeaChallengesBallanceData.h"

#include <algorithm>

namespace {

using Faults = std::vector<std::string>;

void findFaults(const BallanceData& costs, Faults& faults) {
    for (const std::string_view item : itemsWithCosts())
        if (const auto cost = costs.ballanceValues.find(item);
            cost == costs.ballanceValues.end() || cost->second == 0)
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
    if (made.DefaultPowerUps.size() != kinds)
        faults.push_back(
            fmt::format("only {} power-ups have numbers under 'Tiles to create' and 'Chibi Defaul Fill'",
                made.DefaultPowerUps.size()));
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
    bool mayBeNegative = false;
};
constexpr Values texts[] = {
    {"CostData.json", read<BallanceData>},
    {"BalanceRewardData.json", read<RewardData>},
    {"BalanceBank.json", read<std::vector<BankPrice>>},
    {"SpecialRewards.json", read<SpecialRewardData>},
    {"DayRewardData.json", read<DayRewardData>},
    {"defaultPowerUpData.json", read<DefaultPowerUpData>},
    {"LoyaltySystemBalanceData.json", read<LoyaltyRewardData>},
    {"ClubCostBallance.json", read<ClubCostBallanceData>},
    {"AmountsByLevel.json", read<Json>},
    {"WatchAdLevel.json", read<FileMap<std::string, int>>},
    {"RewardGoldPopup.json", read<FileMap<std::string, int>>},
    {"LiveInside.json", read<FileMap<std::string, int>>},
    {"InfiniteLives.json", read<FileMap<std::string, int>>},
    {"Quest/QuestData/json/WatchAdRewards.json", read<Json>},
    {"ItemsNamesAndTutorialText.json", read<std::vector<PieceTutorialData>>, true},
    {"Challenges.json", read<ChallengesBallanceData>, true},
    {"VesperSeaChallenges.json", read<VesperSeaChallengesBallanceData>, true},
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
    for (std::string& fault : faults) fault = fmt::format("{}: {}", file, fault);
    return faults;
}
