#include "tables/Things.h"

#include "QuestTable.h"
#include "TableFile.h"
#include "text/Text.h"

#include <fmt/format.h>

#include <algorithm>

std::vector<InventoryData> readThings(
    const Path& content, const QuestTable& quests, const std::map<int, QuestContentData>& scenes) {
    std::vector<InventoryData> things;
    std::string faults;
    const std::vector<std::string> lines = splitLines(readTableFile(content / "inventory.tsv").value_or(""));
    for (std::size_t i = 1; i < lines.size(); ++i) {
        const std::vector<std::string> cells = split(lines[i], '\t');
        if (trim(lines[i]).empty()) continue;
        const auto cell = [&](std::string_view title) {
            const std::size_t place = columnOf(title, lines[0], "inventory.tsv");
            return place < cells.size() ? cells[place] : "";
        };
        if (std::ranges::find(things, cell("item"), &InventoryData::ItemName) != things.end())
            faults += fmt::format("\n'{}' stands there twice", cell("item"));
        things.push_back({.ItemName = cell("item"),
            .ImageFile = "Assets/Bundles/Quest/Inventory/" + cell("item"),
            .Name = cell("name"),
            .Description = cell("description")});
    }
    // Where things are taken back that the same quest hasn't handed out before.
    std::vector<std::pair<const InventoryData*, int>> taken;
    for (const auto& [quest, steps] : scenes)
        for (std::size_t step = 0; step < steps.QuestSteps.size(); ++step)
            for (const InventoryConfig& handed : steps.QuestSteps[step].InventoryConfigs) {
                const auto thing = std::ranges::find(things, handed.ItemName, &InventoryData::ItemName);
                if (thing == things.end()) {
                    faults +=
                        fmt::format("\nthe scene of {} has '{}', which isn't there", quest, handed.ItemName);
                    continue;
                }
                if (!handed.Added && thing->QuestIDAdd != quest) taken.emplace_back(&*thing, quest);
                (handed.Added ? thing->QuestIDAdd : thing->QuestIDUse) = quest;
                (handed.Added ? thing->StepAdd : thing->StepUse) = static_cast<int>(step) + 1;
            }
    for (const InventoryData& thing : things)
        if (thing.QuestIDAdd == 0) faults += fmt::format("\nno scene hands out '{}'", thing.ItemName);
    for (const auto& [thing, quest] : taken)
        if (thing->QuestIDAdd != 0 && !quests.endsBefore(thing->QuestIDAdd, quest))
            faults +=
                fmt::format("\nthe scene of {} uses '{}', and may come before that of {}, which hands it "
                            "out: `after` in quests.tsv says which comes first",
                    quest, thing->ItemName, thing->QuestIDAdd);
    if (!faults.empty()) throw DataError("inventory.tsv:" + faults);
    return things;
}
