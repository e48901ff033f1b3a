/*
 * Keeps a flag for each thing given, and counters beside the flags, on the whiteboard. What is
 * listed doesn't depend on them: a thing's status follows from the finished quest steps. change
 * moves flag and counters together, and hasNew compares the number ever given with the one that
 * seen has stored.
 */
#include "quests/Inventory.h"

#include "base/Log.h"
#include "content/AssetManager.h"
#include "content/BalanceData.h"
#include "player/MurMurHash3.h"
#include "player/Whiteboard.h"
#include "quests/StoryProgress.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

constexpr const char* WBInventoryCounter = "IcounterY";      // things that the player has
constexpr const char* WBInventoryIncCounter = "IincY";       // how many he was ever given
constexpr const char* WBInventoryIncSeenCounter = "IseenY";  // the same number when he last looked at them
constexpr std::string_view staysSecret = "Super DDD";        // not listed until the player has it

std::string WBInventoryItem(const std::string& item) {
    // The key depends on the exact name, so a renamed thing loses its flag.
    return fmt::format("I{}Y", MurMurHash3::GetHash(item));
}

}  // namespace

std::vector<InventoryData> Inventory::things() const {
    // Data that can't be read gives an empty list, so find then returns an empty record.
    return balanceFrom<std::vector<InventoryData>>(
        m_assets.GetDynamicTextAsset("Assets/Bundles/BalanceInventoryItems.json"))
        .value_or(std::vector<InventoryData>());
}

InventoryData Inventory::find(const std::string& item) const {
    const std::vector<InventoryData> all = things();
    const auto found = std::ranges::find(all, item, &InventoryData::ItemName);
    return found == all.end() ? InventoryData() : *found;
}

std::vector<Inventory::Shown> Inventory::shown(const StoryProgress& story) const {
    std::vector<Shown> all;
    for (InventoryData& thing : things()) {
        auto status = InventoryStatus::Unrecieved;
        if (thing.QuestIDAdd > 0 && story.IsQuestStepFinished(thing.QuestIDAdd, thing.StepAdd))
            status = InventoryStatus::Regular;
        // This check comes second so that a finished use overrides Regular. With a QuestIDUse of 0
        // it is skipped, and the thing stays Regular.
        if (thing.QuestIDUse > 0 && story.IsQuestStepFinished(thing.QuestIDUse, thing.StepUse))
            status = InventoryStatus::Used;
        if (status != InventoryStatus::Unrecieved || thing.ItemName != staysSecret)
            all.push_back({std::move(thing), status});
    }
    // Sorts by group, then by quest. The minus puts later quests first: things from quests 3 and 8
    // get -3 and -8, so 8 leads. Equal ones keep the order of the data.
    const auto place = [](const Shown& one) {
        switch (one.status) {
        case InventoryStatus::Regular: return std::pair(0, -one.thing.QuestIDAdd);
        case InventoryStatus::Used: return std::pair(1, -one.thing.QuestIDUse);
        default: return std::pair(2, one.thing.QuestIDAdd);
        }
    };
    std::ranges::stable_sort(all, {}, place);
    return all;
}

void Inventory::change(const std::string& item, bool added) {
    const std::string key = WBInventoryItem(item);
    // A player who was further in the story when a thing was added to it never got that thing.
    if ((m_whiteboard.valueOf(key) != 0) == added)
        return logWarning("Error: Inventory Item '{}' is already {}", item, added ? "Exist" : "Missing");
    m_whiteboard.SetKeyValue(key, added ? 1 : 0);
    m_whiteboard.GetData(WBInventoryCounter)->add(added ? 1 : -1);
    // Taking a thing leaves this number alone: with 3 given, 3 seen and 1 used up, hasNew stays
    // false.
    if (added) m_whiteboard.GetData(WBInventoryIncCounter)->add(1);
}

bool Inventory::hasNew() const {
    return m_whiteboard.valueOf(WBInventoryIncSeenCounter) < m_whiteboard.valueOf(WBInventoryIncCounter);
}
void Inventory::seen() {
    m_whiteboard.SetKeyValue(WBInventoryIncSeenCounter, m_whiteboard.valueOf(WBInventoryIncCounter));
}
